/*
 * Compares the page files on disk with the rows of the page table.
 */
import { expect, it } from 'vitest'
import { PAGES, type PageInfo } from './pages'

it('finds a row for every page file', () => {
  const rows = Object.entries<PageInfo>(PAGES).map(([name, { file }]) => file || name)
  const files = Object.keys(
    import.meta.glob(['../{features,notifications}/**/*Page.vue', '!../features/dev/**']),
  ).map((path) => path.replace(/.*\/(\w+)Page\.vue$/, '$1'))
  // Guards against a pattern that matches nothing, which would let the checks below pass.
  expect(files.length).toBeGreaterThan(20)
  expect(files.filter((file) => !rows.includes(file))).toEqual([])
  // Rows know a file by its bare name, so two folders must not share one.
  expect(files.filter((file, index) => files.indexOf(file) !== index)).toEqual([])
})
