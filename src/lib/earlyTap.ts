/** Makes up for a tap on the built-in markup, which the app has just replaced. */
export function repeatEarlyTap(app: HTMLElement) {
  const { tapped } = app.dataset
  if (!tapped) return
  delete app.dataset.tapped
  const targets = [...app.querySelectorAll<HTMLElement>('a, button')]
  targets.find((one) => one.getAttribute('href') === tapped || one.textContent === tapped)?.click()
}
