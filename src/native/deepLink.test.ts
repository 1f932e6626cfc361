/*
 * Checks that a link from outside leads to an address on the app's own origin or to null. Rows
 * with doubled slashes or backslashes require a foreign host to end up as mere path.
 */
import { expect, it } from 'vitest'
import { deepLinkTarget } from './deepLink'

const APP = 'https://app.example'

it.each([
  ['yunqizhou://open/exam?from=sms#top', `${APP}/exam`],
  ['https://www.example.com/rank', `${APP}/rank`],
  ['yunqizhou://open', null],
  ['yunqizhou://open/', null],
  ['yunqizhou://open//evil.example/login', `${APP}/evil.example/login`],
  ['yunqizhou://open/\\evil.example/login', `${APP}/evil.example/login`],
  ['yunqizhou://open/\t/\\/evil.example', `${APP}/evil.example`],
])('%s leads to %s', (url, target) => expect(deepLinkTarget(url, APP)).toBe(target))
