// Runs while the app still loads: shows a new visitor the landing page and everybody else the home tab.
try {
  const app = document.getElementById('app')
  if (localStorage.getItem('yunqizhou_privacy_consent') === null) app.inert = true
  const show = (id) => {
    app.append(document.getElementById(id).content)
    // the app taps again what is tapped meanwhile
    app.firstElementChild.addEventListener('click', (event) => {
      const target = event.target.closest('a, button')
      if (!target) return
      event.preventDefault()
      app.dataset.tapped = target.getAttribute('href') || target.textContent
      target.style.opacity = 0.4
      target.disabled = true
    })
  }
  const known = ['user', 'guestUserId', 'isGuest'].some((key) => localStorage.getItem(key))
  if (known && /^\/(home)?$/.test(location.pathname)) {
    const { files, greetings } = document.getElementById('home').dataset
    const fetchFiles = () => {
      for (const href of files.split(' '))
        document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
    }
    const user = JSON.parse(localStorage.getItem('user'))
    const current = user && !(user.expireTime < Date.now())
    if (current && user.type !== 'guest' && localStorage.getItem('loginToken') && !window.Capacitor) {
      show('home')
      const [greeting, name] = app.querySelectorAll('header p, h1')
      greeting.textContent = greeting.textContent.replace(
        /^.*，/,
        `${greetings.split(' ')[new Date().getHours()]}，`,
      )
      name.textContent = user.display_name || user.name || '医生'
      // so many requests would hold up the first paint
      requestAnimationFrame(() => setTimeout(fetchFiles))
    } else fetchFiles()
  } else if (!known && location.pathname === '/' && !window.Capacitor) {
    show('landing')
  }
} catch {
  // without storage nobody can tell who is here: the app shows the page
}
if (!document.getElementById('app').hasChildNodes())
  document.body.append(Object.assign(new Image(), { id: 'starting', src: '/icon.svg', alt: '' }))
