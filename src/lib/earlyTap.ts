/** Makes up for a tap on the built-in markup, which this page has just replaced. */
export function repeatEarlyTap(page: HTMLElement | null) {
  const app = page?.closest<HTMLElement>('#app')
  const tapped = app?.dataset.tapped
  if (!tapped) return
  delete app.dataset.tapped
  page?.querySelectorAll('button')[Number(tapped)]?.click()
}
