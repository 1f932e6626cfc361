import AppDialog from './AppDialog.vue'
import { mountOnBody } from './mount'

export interface DialogOptions {
  title?: string
  body?: string
  confirmText?: string
  cancelText?: string
  /** Red confirm label, and a tap outside closes nothing. */
  danger?: boolean
  /** A highlighted row; a tap on it answers "tip". */
  tip?: string
  tipSub?: string
  maskClosable?: boolean
}

export interface PromptOptions extends DialogOptions {
  defaultValue?: string
  placeholder?: string
  maxlength?: number | string
  allowEmpty?: boolean
}

type WithoutTip<Options> = Options & { tip?: undefined }

let tail: Promise<unknown> = Promise.resolve()
const openAlerts = new Map<string, Promise<true | 'tip'>>()

/** Dialogs show one at a time, in the order they were asked for. */
function enqueue<Answer>(props: PromptOptions & { mode: 'confirm' | 'alert' | 'prompt' }) {
  const answer = tail.then(
    () =>
      new Promise<Answer>((resolve) => {
        const remove = mountOnBody(AppDialog, {
          ...props,
          onSettle(result: Answer) {
            remove()
            resolve(result)
          },
        })
      }),
  )
  tail = answer.catch(() => undefined)
  return answer
}

const bodyOf = (options: DialogOptions | string) =>
  typeof options === 'string' ? { body: options } : options

export function confirmDialog(options: string | WithoutTip<DialogOptions>): Promise<boolean>
export function confirmDialog(options: DialogOptions): Promise<boolean | 'tip'>
export function confirmDialog(options: DialogOptions | string) {
  return enqueue<boolean | 'tip'>({ ...bodyOf(options), mode: 'confirm' })
}

/** An alert that is still waiting or on screen isn't shown twice. */
export function alertDialog(options: DialogOptions | string) {
  const { title = '', body = '', ...rest } = bodyOf(options)
  const key = `${title}|${body}`
  const open = openAlerts.get(key)
  if (open) return open
  const answer = enqueue<true | 'tip'>({ ...rest, title, body, mode: 'alert' })
  const forget = () => openAlerts.delete(key)
  openAlerts.set(key, answer)
  answer.then(forget, forget)
  return answer
}

/** The entered text without surrounding blanks, or null when it was cancelled. */
export function promptDialog(options: PromptOptions | string) {
  const given = typeof options === 'string' ? { title: options } : options
  return enqueue<string | null>({ ...given, mode: 'prompt' })
}
