/**
 * Finds out what kind of text a form field takes and holds the keyboard attributes for that kind.
 * detectInputPreset goes from the firmest clue to the weakest: the element itself, its type, its
 * autocomplete, then words in its name, id and placeholder. The key it returns can be handed to
 * getInputPreset, which copies the attributes, so a caller may change its copy without touching
 * the shared table. The attributes below are spread into kinds whose text must stay as typed;
 * idcard writes out its own because it wants capitals.
 */
const TYPED = { autocapitalize: 'off', autocorrect: 'off', spellcheck: 'false' }

/** Keyboard attributes for each kind of text field. */
export const INPUT_PRESETS = {
  text: { type: 'text', inputmode: 'text', enterkeyhint: 'done' },
  name: { type: 'text', inputmode: 'text', enterkeyhint: 'done', autocomplete: 'name', ...TYPED },
  username: { type: 'text', inputmode: 'text', enterkeyhint: 'done', autocomplete: 'username', ...TYPED },
  phone: {
    type: 'tel',
    inputmode: 'numeric',
    enterkeyhint: 'done',
    autocomplete: 'tel',
    ...TYPED,
    maxlength: '11',
  },
  code: {
    type: 'text',
    inputmode: 'numeric',
    enterkeyhint: 'done',
    autocomplete: 'one-time-code',
    ...TYPED,
    maxlength: '6',
  },
  email: { type: 'email', inputmode: 'email', enterkeyhint: 'done', autocomplete: 'email', ...TYPED },
  password: { type: 'password', enterkeyhint: 'done', autocomplete: 'current-password', ...TYPED },
  newPassword: { type: 'password', enterkeyhint: 'done', autocomplete: 'new-password', ...TYPED },
  number: { type: 'text', inputmode: 'numeric', enterkeyhint: 'done', autocomplete: 'off', ...TYPED },
  decimal: { type: 'text', inputmode: 'decimal', enterkeyhint: 'done', autocomplete: 'off', ...TYPED },
  search: { type: 'search', inputmode: 'search', enterkeyhint: 'search', autocomplete: 'off', ...TYPED },
  url: { type: 'url', inputmode: 'url', enterkeyhint: 'go', autocomplete: 'url', ...TYPED },
  idcard: {
    type: 'text',
    inputmode: 'text',
    enterkeyhint: 'done',
    autocomplete: 'off',
    autocapitalize: 'characters',
    autocorrect: 'off',
    spellcheck: 'false',
    maxlength: '18',
  },
  chat: { type: 'text', inputmode: 'text', enterkeyhint: 'send', autocapitalize: 'sentences' },
  textarea: { inputmode: 'text', autocapitalize: 'sentences' },
} satisfies Record<string, Record<string, string>>

/**
 * `satisfies` checks the table but keeps its literal keys; annotating it as a Record would widen
 * this type to string.
 */
export type InputPreset = keyof typeof INPUT_PRESETS

/** A copy of a kind's attributes; those of "text" for a kind that isn't known. */
export const getInputPreset = (kind: string): Record<string, string> => ({
  ...(Object.hasOwn(INPUT_PRESETS, kind) ? INPUT_PRESETS[kind as InputPreset] : INPUT_PRESETS.text),
})

/** Inputs without a text keyboard. */
export const SKIPPED_INPUT_TYPES = [
  'checkbox',
  'radio',
  'file',
  'hidden',
  'button',
  'submit',
  'reset',
  'range',
  'color',
  'date',
  'datetime-local',
  'month',
  'week',
  'time',
  'image',
]

/**
 * A missing attribute becomes an empty string, since String(null) would give the word "null".
 */
export const lowerText = (value: unknown) =>
  value === null || value === undefined ? '' : String(value).toLowerCase()

/**
 * "text" has no entry here, so such a field goes on to its autocomplete and then to its words.
 */
const BY_TYPE: Record<string, InputPreset> = {
  email: 'email',
  tel: 'phone',
  search: 'search',
  url: 'url',
  number: 'number',
}

const BY_AUTOCOMPLETE: Record<string, InputPreset> = {
  'one-time-code': 'code',
  tel: 'phone',
  email: 'email',
}

/**
 * The first match wins, so the order matters: "请输入手机验证码" holds both 手机 and 验证码 and gives code
 * because that row comes first. The patterns are in lower case, as the hint is.
 */
const BY_HINT: [RegExp, InputPreset][] = [
  [/验证码|captcha|smscode|\bcode\b|otp|verif/, 'code'],
  [/手机|电话|phone|mobile|\btel\b/, 'phone'],
  [/邮箱|email|e-mail/, 'email'],
  [/身份证|idcard|id_card/, 'idcard'],
  [/金额|价格|amount|price|money/, 'decimal'],
  [/搜索|search|查找/, 'search'],
]

/** The keyboard that a field seems to want; null when it takes no text. */
export function detectInputPreset(element: Element | null | undefined): InputPreset | null {
  if (element instanceof HTMLTextAreaElement) return 'textarea'
  // Null, undefined and elements such as a select end here.
  if (!(element instanceof HTMLInputElement)) return null
  const type = lowerText(element.getAttribute('type')) || 'text'
  const autocomplete = lowerText(element.getAttribute('autocomplete'))
  if (SKIPPED_INPUT_TYPES.includes(type)) return null
  // Settled before the tables, so a password field stays one whatever else its autocomplete or
  // name says.
  if (type === 'password') return autocomplete === 'new-password' ? 'newPassword' : 'password'
  const known = BY_TYPE[type] ?? BY_AUTOCOMPLETE[autocomplete]
  if (known) return known
  // The spaces keep the word edges that \bcode\b and \btel\b need: name "tel" and id "x1" give
  // "tel x1", not "telx1". A missing name joins as nothing.
  const hint = lowerText([element.getAttribute('name'), element.id, element.placeholder].join(' '))
  return BY_HINT.find(([pattern]) => pattern.test(hint))?.[1] ?? 'text'
}
