// Runs while the app still loads: shows a new visitor the landing page, and fetches the home tab for everybody else.
try {
  const app = document.getElementById('app')
  if (localStorage.getItem('yunqizhou_privacy_consent') === null) app.inert = true
  const landing = document.getElementById('landing')
  const known = ['user', 'guestUserId', 'isGuest'].some((key) => localStorage.getItem(key))
  if (known && /^\/(home)?$/.test(location.pathname)) {
    for (const href of landing.dataset.home.split(' '))
      document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
  } else if (!known && location.pathname === '/' && !window.Capacitor) {
    app.append(landing.content)
    document.getElementById('starting').remove()
    // the app taps again what is tapped meanwhile
    app.firstElementChild.addEventListener('click', ({ target }) => {
      const button = target.closest('button')
      if (!button) return
      app.dataset.tapped = [...app.querySelectorAll('button')].indexOf(button)
      button.disabled = true
    })
  }
} catch {
  // without storage nobody can tell who is here: the app shows the page
}
