/*
 * Checks the evaluation dialog with promises prepared per id, so each test decides when and how a
 * fetch ends. The spy stands in for the toast and collects what the page would say.
 */
import { expect, it, vi } from 'vitest'
import { inSetup } from '@/ui/testing'
import { useEvaluationDialog } from './useEvaluationDialog'

function open(answers: Record<string, Promise<string | null>>) {
  const say = vi.fn()
  const { result, leave } = inSetup(() =>
    useEvaluationDialog((id) => answers[id]!, '暂无评价', { say, failed: '加载失败' }),
  )
  return { dialog: result, say, leave }
}

it('opens the evaluation that was asked for last, whichever comes first', async () => {
  let answerSlow!: (value: string) => void
  const slow = new Promise<string>((resolve) => (answerSlow = resolve))
  const { dialog } = open({ slow, quick: Promise.resolve('二') })
  // Not awaited, so the slow request is still open when the quick one starts. Its answer "一" then
  // arrives last and must not replace "二".
  const first = dialog.show('slow')
  expect(dialog.fetching).toBe('slow')
  await dialog.show('quick')
  answerSlow('一')
  await first
  expect(dialog).toMatchObject({ value: '二', open: true, fetching: '' })
  dialog.close()
  expect(dialog).toMatchObject({ value: '二', open: false })
})

it('says why nothing opens, and says nothing on a page that was left', async () => {
  const refused = Promise.reject(Object.assign(new Error(), { detail: '无权查看' }))
  const { dialog, say, leave } = open({
    none: Promise.resolve(null),
    refused,
    lost: Promise.reject(new Error()),
  })
  for (const id of ['none', 'refused', 'lost']) await dialog.show(id)
  expect(say.mock.calls.map(([text]) => text)).toEqual(['暂无评价', '无权查看', '加载失败'])
  expect(dialog).toMatchObject({ open: false, fetching: '' })

  // The page is left while this fetch is under way, so the count stays at the three messages from
  // before.
  const last = dialog.show('none')
  leave()
  await last
  expect(say).toHaveBeenCalledTimes(3)
})
