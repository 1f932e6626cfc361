/*
 * Keeps what a person collects while studying: favourite questions, notes, and an overview of
 * comments they wrote or liked. Favourites and notes are rows owned by a user, and each route
 * finds out the owner through own, ownNote or signedIn before it touches them. The comment routes
 * store nothing; they regroup comments kept elsewhere and look up the question behind each. They
 * depend on the shape of a comment's parent path, which carries both the kind of thing commented
 * on and its id.
 */
import type { Context, Hono } from 'hono'
import type { ListPage } from '@/api/call'
import type { CommentedQuestion, LikedComment } from '@/api/community'
import type { FavoriteQuestion, LeafedPage, StudyNoteRow, TypeCount } from '@/api/exam'
import {
  commentsBy,
  commentsLikedBy,
  likesOf,
  mine,
  nextId,
  now,
  paged,
  people,
  refuse,
  reply,
  signedIn,
  type Comment,
} from '../core'
import { filtered, typeCounts } from '../model/questionLists'
import { questionById } from '../model/questions'
import { favoriteKey, favoritesOf, questionFavorites, studyNotes, type NoteRow } from '../model/studyShelf'

const FAVORITES = '/exams/question-favorites'
const NOTES = '/exams/notes'
const QUESTIONS = '/community/questions/'

const own = (c: Context) => {
  const userId = c.req.param('userId') ?? ''
  mine(c, userId)
  return userId
}

/**
 * Longer text is cut without an error, and anything that isn't a string becomes empty. Trimming
 * comes first, so spaces in front don't use up the length.
 */
const text = (value: unknown, longest: number) =>
  typeof value === 'string' ? value.trim().slice(0, longest) : ''

function written(body: Record<string, unknown>) {
  const [title, content] = [text(body.title, 100), text(body.content, 5000)]
  // A title or a content is enough; only a note with neither is refused.
  return title || content ? { title, content } : refuse(400, '笔记内容不能为空')
}

function ownNote(c: Context) {
  const note = studyNotes.get(c.req.param('id'))
  // A note of somebody else gets the same answer as a missing one, so the reply doesn't reveal
  // that it exists.
  return note?.user_id === signedIn(c).id ? note : refuse(404, '笔记不存在或已删除')
}

const shownNote = ({ user_id: _owner, ...note }: NoteRow): StudyNoteRow => note

function liked(comment: Comment, readerId: string): LikedComment {
  const { likers: _likers, parent, author_id, root_id: _root, ...rest } = comment
  // A parent such as /community/questions/q7 splits into an empty part, community, questions and
  // q7, so the third part is the kind and the fourth the id.
  const [, , kind = '', parent_id = ''] = parent.split('/')
  // The plural from the path becomes the singular that clients get; a kind not listed here is
  // passed on unchanged.
  const parent_type = { questions: 'question', posts: 'post' }[kind] ?? kind
  // The author may be gone from people, in which case the snapshot has neither name nor avatar but
  // the comment is still listed.
  const author = people.get(author_id)
  return {
    ...rest,
    author_id,
    author_snapshot: { name: author?.display_name || author?.name, avatar: author?.avatar },
    ...likesOf(comment, readerId),
    parent_type,
    parent_id,
    ...(parent_type === 'question' && {
      question_id: parent_id,
      question_stem: questionById(parent_id)?.content,
    }),
  }
}

/** What people keep of the question bank: favourites, notes, and the talks they took part in. */
export default function studyShelf(api: Hono) {
  api.post(FAVORITES, async (c) => {
    const { id: doctor_id } = signedIn(c)
    const body = await c.req.json<Record<string, unknown>>()
    const key = { exam_id: String(body.exam_id), question_id: String(body.question_id) }
    // Made of person and question key, so marking the same favourite twice addresses one row.
    const id = `${doctor_id}:${favoriteKey(key)}`
    if (body.favorited) {
      // Checked only when adding, so a favourite whose question has since disappeared can still be
      // removed.
      if (!questionById(key.question_id)) return refuse(404, '题目不存在或已下架')
      questionFavorites.put({
        id,
        doctor_id,
        ...key,
        exam_title: text(body.exam_title, 100),
        created_at: now(),
      })
    } else if (questionFavorites.get(id)) questionFavorites.remove(id)
    return reply<{ success: boolean }>(c, { success: true })
  })
  api.get(`${FAVORITES}/:userId`, (c) => {
    // own runs first and refuses strangers; the filters of the query apply before paging, so total
    // counts the matching rows only.
    const { items, total, total_pages = 0 } = paged(c, filtered(c, favoritesOf(own(c))), 10)
    return reply<LeafedPage<FavoriteQuestion>>(c, { success: true, items, total, total_pages })
  })
  api.get(`${FAVORITES}/:userId/keys`, (c) => {
    const userId = own(c)
    // Returns the keys of all favourites without paging, unlike the list above.
    const rows = questionFavorites.all().filter((row) => row.doctor_id === userId)
    return reply<{ success: boolean; keys: string[] }>(c, { success: true, keys: rows.map(favoriteKey) })
  })
  api.get(`${FAVORITES}/:userId/stats`, (c) => {
    const rows = favoritesOf(own(c))
    return reply<{ success: boolean; total: number; by_type: TypeCount[] }>(c, {
      success: true,
      total: rows.length,
      by_type: typeCounts(rows),
    })
  })

  api.get(NOTES, (c) => {
    const { id } = signedIn(c)
    const rows = studyNotes
      .all()
      .filter((one) => one.user_id === id)
      .toSorted((one, other) => other.updated_at.localeCompare(one.updated_at))
    const { items, total, total_pages = 0 } = paged(c, rows, 10)
    return reply<LeafedPage<StudyNoteRow>>(c, {
      success: true,
      items: items.map(shownNote),
      total,
      total_pages,
    })
  })
  api.post(NOTES, async (c) => {
    const { id: user_id } = signedIn(c)
    const body = await c.req.json<Record<string, unknown>>()
    // Read once, so that a note which was never edited has exactly equal times.
    const created_at = now()
    studyNotes.add({
      id: nextId('note'),
      user_id,
      ...written(body),
      images: [],
      ref_type: text(body.ref_type, 20),
      ref_id: text(body.ref_id, 100),
      ref_label: text(body.ref_label, 100),
      created_at,
      updated_at: created_at,
    })
    return c.json({ success: true })
  })
  api.put(`${NOTES}/:id`, async (c) => {
    // Ownership is settled before the body is read, and written returns just title and content, so
    // an edit can't move a note to another user or change its reference.
    const { id } = ownNote(c)
    const fields = written(await c.req.json<Record<string, unknown>>())
    // The new updated_at also moves the note to the front of the list, which is sorted by it.
    studyNotes.change(id, (note) => Object.assign(note, fields, { updated_at: now() }))
    return c.json({ success: true })
  })
  api.delete(`${NOTES}/:id`, (c) => {
    studyNotes.remove(ownNote(c).id)
    return c.json({ success: true })
  })

  api.get('/community/questions/my-commented', (c) => {
    const said = new Map<string, Comment[]>()
    for (const comment of commentsBy(signedIn(c).id)) {
      // Comments on posts come from the same source and are skipped here.
      if (!comment.parent.startsWith(QUESTIONS)) continue
      const id = comment.parent.slice(QUESTIONS.length)
      // Appending keeps the order in which commentsBy gives them, and last_commented_at below is
      // taken from the end of that list.
      said.set(id, [...(said.get(id) ?? []), comment])
    }
    // There is one row for each question, however many comments it has: three on one question give
    // a single row with my_comment_count 3. If the question no longer exists, type and stem are
    // simply missing.
    const rows = [...said]
      .map(([question_id, comments]): CommentedQuestion => ({
        question_id,
        question_type: questionById(question_id)?.type,
        my_comment_count: comments.length,
        last_commented_at: comments.at(-1)?.created_at,
        stem: questionById(question_id)?.content,
      }))
      .toSorted((one, other) => String(other.last_commented_at).localeCompare(String(one.last_commented_at)))
    return reply<ListPage<CommentedQuestion> & { success?: boolean }>(c, {
      success: true,
      ...paged(c, rows, 10),
    })
  })
  api.get('/community/comments/liked', (c) => {
    const { id } = signedIn(c)
    // Reversed before paging, so the first page starts with the end of the list that
    // commentsLikedBy returns.
    const page = paged(c, commentsLikedBy(id).toReversed(), 10)
    return reply<ListPage<LikedComment> & { success?: boolean }>(c, {
      success: true,
      ...page,
      items: page.items.map((one) => liked(one, id)),
    })
  })
}
