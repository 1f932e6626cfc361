/*
 * Conversations with the assistant, their messages and pictures, and usage statistics.
 * Conversation ids go into the path, except for the batch deletion, which sends its list in the
 * body.
 */
import { at, del, filled, form, get, patch, post, upload, type Id } from './call'

export const aiAssistantAPI = {
  listConversations: () => get('/ai-assistant/conversations'),
  // Without a title, null is sent in the body; unlike in a query, it isn't dropped there.
  createConversation: (title: string | null = null) => post('/ai-assistant/conversations', { title }),
  openContext: (body: object) => post('/ai-assistant/context-conversations', body),
  renameConversation: (id: Id, title: string) => patch(at`/ai-assistant/conversations/${id}`, { title }),
  deleteConversation: (id: Id) => del(at`/ai-assistant/conversations/${id}`),
  pinConversation: (id: Id, pinned: boolean) => patch(at`/ai-assistant/conversations/${id}/pin`, { pinned }),
  batchDelete: (ids: Id[]) => post('/ai-assistant/conversations/batch-delete', { ids }),
  /** Pages backwards: `before` is the creation time of the oldest message already held. */
  listMessages: (id: Id, { before, limit = 30 }: { before?: string | null; limit?: number } = {}) =>
    get(at`/ai-assistant/conversations/${id}/messages`, { limit, before: filled(before) }),
  uploadImage: (file: Blob) => upload('/ai-assistant/upload-image', form({ file })),
  statsTrend: (days = 30) => get('/ai-assistant/stats/trend', { days }),
  // The date is part of the path and gets encoded, while the limit travels as a query.
  statsDaily: (date: string, limit = 200) => get(at`/ai-assistant/stats/daily/${date}`, { limit }),
}
