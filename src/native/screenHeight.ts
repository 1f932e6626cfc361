let orientation = ''
let published = 0

function sample() {
  if (document.body.classList.contains('keyboard-visible')) return
  const { innerWidth, innerHeight } = window
  const current = innerWidth > innerHeight ? 'landscape' : 'portrait'
  if (current !== orientation) {
    orientation = current
    published = 0
  }
  const height = Math.round(innerHeight)
  if (height <= published) return
  published = height
  document.documentElement.style.setProperty('--screen-h', `${height}px`)
}

/** Keeps `--screen-h` at the whole screen's height, so that bars that come and go don't make layouts jump. */
export function installScreenHeight() {
  sample()
  requestAnimationFrame(sample)
  setTimeout(sample, 300)
  setTimeout(sample, 1200)
  window.addEventListener('resize', sample, { passive: true })
  window.addEventListener(
    'orientationchange',
    () => {
      sample()
      setTimeout(sample, 300)
    },
    { passive: true },
  )
}
