/** Settles once the browser has painted what has just changed; at once on a hidden page, which is never painted. */
export const nextPaint = () =>
  new Promise<void>((done) => {
    const paint = document.hidden ? setTimeout : requestAnimationFrame
    paint(() => setTimeout(done))
  })
