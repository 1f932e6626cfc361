import { at, del, form, get, post, seconds, upload, type Id, type ListPage, type PageQuery } from './call'

/** What every community record has. */
interface CommunityRecord {
  id?: Id
  /** In place of `id` on older records. */
  _id?: Id
  title?: string
  created_at?: string
}

/** What readers can like and comment on. */
export interface Discussed extends CommunityRecord {
  view_count?: number
  like_count?: number
  liked?: boolean
  comment_count?: number
}

/** One piece of an article's or an announcement's body. */
export interface ContentBlock {
  type: string
  /** A heading, or the Markdown of a paragraph. */
  content?: string
  /** In place of `content`. */
  text?: string
  image_url?: string
  /** In place of `image_url`. */
  url?: string
  alt?: string
  /** In place of `alt`. */
  caption?: string
}

export interface NewsArticle extends Discussed {
  summary?: string
  source_site?: string
  source_url?: string
  cover_image?: string
  published_at?: string
  tags?: string[]
  content_blocks?: ContentBlock[]
}

/** The author as stored with a post or a comment. */
export interface AuthorSnapshot {
  name?: string
  avatar?: string | null
  is_vip?: boolean
}

export interface CommunityPost extends Discussed {
  author_snapshot?: AuthorSnapshot
  content?: string
  category?: string
  images?: string[]
  is_official?: boolean
  is_pinned?: boolean
  /** Takes no more comments. */
  is_locked?: boolean
  ref_type?: string
  ref_id?: string
  /** The linked item as it was called when the post was written. */
  ref_snapshot?: { title?: string }
}

export interface Announcement extends CommunityRecord {
  summary?: string
  level?: string
  category?: string
  published_at?: string
  published_by?: { name?: string }
  read_count?: number
  content_blocks?: ContentBlock[]
  /** Whom it addresses; "all" or nothing for everybody. */
  scope?: string
  is_read?: boolean
  /** "modal" pops up once. */
  display_mode?: string
}

export interface CommunityComment {
  id: string
  content: string
  images?: string[]
  created_at: string
  author_snapshot?: AuthorSnapshot
  /** "admin" for an official one. */
  author_type?: 'user' | 'admin'
  author_id?: Id
  liked?: boolean
  like_count?: number
  /** On a root comment: the first of its replies. */
  replies?: CommunityComment[]
  replies_total?: number
  reply_to_user?: { id: Id; name: string } | null
}

/** A question under which the reader has written. */
export interface CommentedQuestion {
  question_id: string
  question_type?: string
  my_comment_count?: number
  last_commented_at?: string
  stem?: string
}

/** A comment that the reader likes, with where it stands. */
export interface LikedComment extends CommunityComment {
  /** "question", "post" or "news". */
  parent_type?: string
  parent_id?: Id
  question_id?: Id
  question_stem?: string
  liked_at?: string
}

export interface CommentReply {
  success?: boolean
  comment?: CommunityComment
}

export interface LikeReply {
  success?: boolean
  liked: boolean
  like_count?: number
}

/** The address of a stored picture, in one of two places. */
export interface ImageReply {
  success?: boolean
  url?: string
  data?: { url?: string }
}

export interface NewsReply {
  success?: boolean
  article?: NewsArticle
}

export interface AnnouncementReply {
  success?: boolean
  announcement?: Announcement
}

export interface PostReply {
  success?: boolean
  post?: CommunityPost
}

export interface Done {
  success?: boolean
}

export interface CommentBody {
  content: string
  reply_to_comment_id?: Id
}

export interface PostBody {
  title?: string
  content: string
  category?: string
  images?: string[]
  ref_type?: string
  ref_id?: Id
  ref_snapshot?: { title: string }
}

export interface ReportBody {
  target_type: string
  target_id: Id
  reason: string
  detail?: string
}

/** Tells the server that the app can show study pieces. */
const capabilities = { caps: 'study' }

/** What readers do below anything that can be liked and commented on. */
const comments = (base: string) => ({
  like: (id: Id) => post<LikeReply>(base + at`/${id}/like`),
  list: (id: Id, query: PageQuery = {}) => get<ListPage<CommunityComment>>(base + at`/${id}/comments`, query),
  create: (id: Id, body: CommentBody) => post<CommentReply>(base + at`/${id}/comments`, body),
})

const news = comments('/community/news')
const posts = comments('/community/posts')
const questions = comments('/community/questions')
const exams = comments('/community/exams')
const study = comments('/community/study')

export const communityAPI = {
  meta: () => get('/community/meta'),
  listDiscoverFeed: (query: PageQuery & { caps?: string } = {}) =>
    get('/community/feed', { ...capabilities, ...query }),

  listNewsTags: () => get('/community/news/tags'),
  listNews: (query: PageQuery = {}) => get<ListPage<NewsArticle>>('/community/news/list', query),
  getNews: (id: Id) => get<NewsReply>(at`/community/news/${id}`),
  likeNews: news.like,
  listNewsComments: news.list,
  createNewsComment: news.create,

  listPosts: (query: PageQuery & { topic_type?: string } = {}) =>
    get<ListPage<CommunityPost>>('/community/posts/list', query),
  listMyPosts: (query: PageQuery = {}) => get<ListPage<CommunityPost>>('/community/posts/mine', query),
  getPost: (id: Id) => get<PostReply>(at`/community/posts/${id}`),
  createPost: (body: PostBody) => post<PostReply>('/community/posts', body),
  likePost: posts.like,
  listPostComments: posts.list,
  createPostComment: posts.create,

  listQuestionComments: questions.list,
  createQuestionComment: questions.create,
  listMyCommentedQuestions: (query: PageQuery = {}) =>
    get<ListPage<CommentedQuestion> & { success?: boolean }>('/community/questions/my-commented', query),
  likeQuestion: questions.like,

  listExamComments: exams.list,
  listMyCommentedExams: (query: PageQuery = {}) => get('/community/exams/my-commented', query),
  createExamComment: exams.create,
  likeExam: exams.like,

  listToolComments: (tool: string, id: Id, query?: PageQuery) =>
    comments(at`/community/tools/${tool}`).list(id, query),
  createToolComment: (tool: string, id: Id, body: CommentBody) =>
    comments(at`/community/tools/${tool}`).create(id, body),

  listCommentReplies: (id: Id, query: PageQuery = {}) =>
    get<ListPage<CommunityComment>>(at`/community/comments/${id}/replies`, query),
  likeComment: (id: Id) => post<LikeReply>(at`/community/comments/${id}/like`),
  deleteComment: (id: Id) => del<{ success?: boolean }>(at`/community/comments/${id}`),
  listLikedComments: (query: PageQuery = {}) =>
    get<ListPage<LikedComment> & { success?: boolean }>('/community/comments/liked', query),
  listMyLikes: (query: PageQuery = {}) => get('/community/likes/mine', query),

  listStudySeries: () => get('/community/study/series'),
  getStudy: (id: Id) => get(at`/community/study/${id}`),
  likeStudy: study.like,
  listStudyComments: study.list,
  createStudyComment: study.create,

  listAnnouncements: (query: PageQuery & { category?: string } = {}) =>
    get<ListPage<Announcement>>('/community/announcements/list', query),
  getAnnouncement: (id: Id) => get<AnnouncementReply>(at`/community/announcements/${id}`, capabilities),
  markAnnouncementRead: (id: Id) => post<Done>(at`/community/announcements/${id}/read`),

  submitReport: (body: ReportBody) => post<Done>('/community/reports', body),
  /** The form holds one image under "file" and its "folder". */
  uploadImage: (image: FormData) => upload<ImageReply>('/community/uploads/image', image, seconds(120)),
}

/** Sends one picture and gives its address; empty when the reply holds none. */
export async function sendPicture(file: File, folder: string) {
  const { url, data } = await communityAPI.uploadImage(form({ file, folder }))
  return data?.url || url || ''
}
