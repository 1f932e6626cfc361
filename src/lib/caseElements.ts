/** Something that a document about an encounter should say. */
export interface CaseElement {
  element: string
  /** Further words that count as writing it. */
  keywords?: string[]
  /** The one document type that it belongs to; "all" or nothing means every type. */
  case_type?: string
}

/** Whether a document says it, roughly: by any of its words. */
export function saysElement(text: string, { element, keywords = [] }: CaseElement) {
  const written = text.toLowerCase()
  return [element, ...keywords].some((word) => word && written.includes(word.toLowerCase()))
}
