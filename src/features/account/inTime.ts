/** Gives up on an answer that doesn't come: on a bad network a request can hang for many minutes. */
export async function inTime<Answer>(answer: Promise<Answer>, seconds = 30) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => {
    const friendlyMessage = '网络较慢，请求超时，请稍后重试'
    timer = setTimeout(
      () => reject(Object.assign(new Error('No answer'), { friendlyMessage })),
      seconds * 1000,
    )
  })
  try {
    return await Promise.race([answer, late])
  } finally {
    clearTimeout(timer)
  }
}
