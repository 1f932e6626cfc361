import { papers } from './papers'
import { practice } from './practice'
import { questionBank } from './questionBank'

export type * from './papers'
export type * from './practice'
export type * from './questions'
export type * from './questionBank'

export const examAPI = { ...papers, ...questionBank, ...practice }
