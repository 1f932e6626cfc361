/*
 * Keeps one reactive entry for each examination type asked for, which load takes from loading to
 * either groups or failed.
 */
import { reactive } from 'vue'
import { consultationAPI, type ExamCatalogGroup } from '@/api/consultation'
import { refusalOf } from '@/lib/reply'
import type { ExamType } from './examItems'

interface Catalogue {
  loading: boolean
  failed: boolean
  groups?: ExamCatalogGroup[]
}

/** What can be ordered, fetched once for each type of examination. */
export function useExamCatalogue(onError: (text: string) => void) {
  const catalogues = reactive<Partial<Record<ExamType, Catalogue>>>({})

  async function load(type: ExamType) {
    const known = catalogues[type]
    // A failed entry has no groups, so calling again retries; an empty list counts as loaded and
    // isn't fetched anew.
    if (known?.loading || known?.groups) return
    // Set before the request, so that a second call in the meantime returns at once.
    catalogues[type] = { loading: true, failed: false }
    try {
      const { catalog } = await consultationAPI.getExamCatalog(type)
      catalogues[type] = { loading: false, failed: false, groups: catalog?.[type] ?? [] }
    } catch (error) {
      const { status, message } = refusalOf(error)
      console.error('加载项目字典失败:', status ?? '', message ?? '')
      catalogues[type] = { loading: false, failed: true }
      onError('加载项目清单失败')
    }
  }

  return { catalogues, load }
}
