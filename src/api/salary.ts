/*
 * Reads salary options, overview and figures; the user's own entry is read, submitted and
 * withdrawn at one address, '/salary/mine'.
 */
import { del, get, post } from './call'

export const salaryAPI = {
  options: () => get('/salary/options'),
  overview: () => get('/salary/overview'),
  mine: () => get('/salary/mine'),
  submit: (body: object) => post('/salary/mine', body),
  withdraw: () => del('/salary/mine'),
  stats: (query: object = {}) => get('/salary/stats', query),
  voices: (query: object = {}) => get('/salary/voices', query),
}
