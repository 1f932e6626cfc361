// Shows the landing page to a new visitor while the app still loads. What they tap is tapped again by the app.
try {
  const app = document.getElementById('app')
  const known = ['user', 'guestUserId', 'isGuest'].some((key) => localStorage.getItem(key))
  if (location.pathname === '/' && !known && !window.Capacitor) {
    app.append(document.getElementById('landing').content)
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
