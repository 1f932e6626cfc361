import type { PageName } from '@/lib/pages'

/** Parameters with which pages show 林知远 something, for the tests that open every page. */
export const examples: Partial<Record<PageName, Record<string, string>>> = {}

/** Names examples of an area's detail pages: `pageExamples({ NewsDetail: { id: newsIds[0] } })`. */
export const pageExamples = (some: typeof examples) => Object.assign(examples, some)
