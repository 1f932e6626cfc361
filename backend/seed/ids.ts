/**
 * Ids of seeded records that other areas point at, notifications above all. The area that makes the records
 * owns its list and gives them these ids, all of them 林知远's own where a record has an owner.
 */
export const consultationIds = ['c101', 'c102', 'c103', 'c104', 'c105', 'c106', 'c107', 'c108']
export const medicalRecordIds = ['mr101', 'mr102', 'mr103', 'mr104']
export const examIds = ['e101', 'e102', 'e103', 'e104']
export const examSubmissionIds = ['es101', 'es102', 'es103']
export const questionIds = ['q101', 'q102', 'q103', 'q104']
/** What he said under the first question, and was answered. */
export const questionCommentId = 'qt-q101-0'
/** The first is still to come, the second has been graded. */
export const assessmentIds = ['a101', 'a102']
/** One attempt at each finished assessment. */
export const assessmentRecordIds = ['ar102']
export const newsIds = ['news101', 'news102', 'news103', 'news104']
export const postIds = ['post101', 'post102', 'post103', 'post104']
export const announcementIds = ['ann101', 'ann102', 'ann103']
export const marketOrderIds = ['mo101', 'mo102']
