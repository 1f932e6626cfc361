import { createServer } from 'node:net'

/** A port that nobody listens on. */
export const freePort = () =>
  new Promise((found) => {
    const probe = createServer().listen(0, () => {
      const { port } = probe.address()
      probe.close(() => found(port))
    })
  })
