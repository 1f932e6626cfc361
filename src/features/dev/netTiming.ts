import axios, { AxiosHeaders, type AxiosAdapter } from 'axios'
import { request } from '@/net/http'
import { streamSSE } from '@/net/sse'

/** Answers at once, so that only the client's own work is left to measure. */
const adapter: AxiosAdapter = async (config) => ({
  config,
  status: 200,
  statusText: '',
  headers: new AxiosHeaders(),
  data: '{}',
})

async function msPerCall(call: () => Promise<unknown>, calls = 300) {
  const start = performance.now()
  for (let made = 0; made < calls; made++) await call()
  return (performance.now() - start) / calls
}

/** Milliseconds of client work per call, alone and through the app's client. */
export async function timeCalls() {
  const plain = axios.create({ baseURL: '/api', adapter })
  const alone = () => plain.get('/dev/none')
  const ours = () => request.get('/dev/none', { adapter })
  await msPerCall(ours)
  await msPerCall(alone)
  return { alone: await msPerCall(alone), ours: await msPerCall(ours) }
}

async function framesPerSecond(action: Promise<unknown>) {
  const start = performance.now()
  let frames = 0
  let running = true
  const count = () => {
    frames++
    if (running) requestAnimationFrame(count)
  }
  requestAnimationFrame(count)
  await action
  running = false
  return (frames * 1000) / (performance.now() - start)
}

/** Display frames per second, at rest and while an answer of ten thousand pieces is drawn. */
export async function timeStream(show: (text: string) => void) {
  const atRest = await framesPerSecond(new Promise((done) => setTimeout(done, 1000)))
  const streaming = await framesPerSecond(
    streamSSE('/dev/pieces/10000', {}, { onDelta: (_, text) => show(text) }),
  )
  return { atRest, streaming }
}
