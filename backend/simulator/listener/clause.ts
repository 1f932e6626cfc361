import type { Facet, Topic } from '../topics'
import type { Word } from './words'

/** "ask" wants to know something; the others are the headings of acts.txt up to the point. */
export type ClauseAct =
  | 'ask'
  | 'greet'
  | 'introduce'
  | 'opening'
  | 'else'
  | 'more'
  | 'comfort'
  | 'privacy'
  | 'examine'
  | 'order'
  | 'admit'
  | 'operate'
  | 'spared'
  | 'treat'
  | 'advise'
  | 'offer'
  | 'summary'
  | 'invite'
  | 'consent'
  | 'thanks'
  | 'farewell'
  | 'agree'
  | 'focus'
  | 'news'
  | 'follows'
  | 'wait'
  | 'discuss'
  | 'again'
  | 'doubt'
  | 'chat'
  | 'rude'
  | 'machine'
  | 'askIllness'
  | 'verdict'
  | 'tell'

export interface Clause {
  /** The words as they were typed. */
  text: string
  act: ClauseAct
  /** Of a question the topic ("smoking", "it" where nothing was ever named); else the heading: "advise.rest". */
  meaning: Topic | 'it' | 'pain' | (string & {})
  /** What is asked of the topic; without it, whether and how. */
  side?: Facet
  /** 0 to 1. Below UNSURE nobody should build on it: ask back. */
  certainty: number
  /** The topic wasn't named: it is what the talk was about. */
  implied?: boolean
  /** The speaker took it for granted: "没有发烧吧？" claims false. */
  claim?: boolean
  /** Asked of earlier times: "以前有没有吐过血". */
  earlier?: boolean
  /** Forbids or puts off what it names: "先别推肾上腺素". */
  not?: boolean
  /** Drugs, persons, symptoms and parts of the body that were named. */
  words: readonly Word[]
}

export interface Context {
  /** What the talk was about last. */
  about?: Topic
  /** The patient is a small child, so that "he" is the patient. */
  child?: boolean
}

export const UNSURE = 0.35
