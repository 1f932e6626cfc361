import type { CaseFile, Patient, Talk, Told } from '../case'

/** One thing that the other side needs to hear. */
export interface Item {
  label: string
  /** What a clause has to mean to tell it: headings of talk/scenes.txt. */
  by: readonly string[]
  /** Words that nobody uses for anything else in this scene. */
  words?: RegExp
  /** What the case knows of it; so many of these also tell it, in whatever sentence. */
  of?: readonly Told[]
  need?: number
  /** What the case knows has to come, or names the item for certain; else a clause of that meaning is enough. */
  sure?: 'needed' | 'certain'
  ask: string
  /** The same question once more, in other words. */
  again?: string
  /** Asked for a part that is still missing, by its name, or for whatever part. */
  more?: string | Record<string, string>
  /** Said when it has come. */
  react?: string
}

/** One clause of the trainee as the other side takes it. */
export interface Said {
  text: string
  /** A heading of talk/scenes.txt; empty where nothing is like it. */
  meaning: string
  /** Beyond doubt, so that a remark may build on it. */
  certain?: boolean
  /** What it could mean almost as well: nobody asks for that again. */
  maybe?: string
}

/** What somebody who answers can look back on. */
export interface Memory {
  /** The talk as it was told, by item. */
  told: (label: string) => readonly string[]
  /** Whatever was told, clause by clause. */
  heard: readonly string[]
  /** What is still missing, the most important first. */
  missing: readonly Item[]
  /** The other side has said that it needs to hear nothing more. */
  cleared: boolean
  /** The last question of the other side. */
  asked: string
  /** The trainee has said what he himself thinks or does. */
  view: boolean
  /** The clause tells more of something that was told before. */
  again: boolean
  /** Another part of the line gets a real answer: better nothing than "I don't know" beside it. */
  written: boolean
  /** Something that has just happened or come to mind: "对了，……". */
  news: boolean
  choose: (texts: readonly string[]) => string
}

export interface Script {
  opening: string
  /** The opening words ask for the first item. */
  begins?: boolean
  items: readonly Item[]
  /** Answers a question or takes up a remark; null leaves it to the course of the talk. */
  says: (said: Said, memory: Memory) => string | null
  /** While the trainee is telling. */
  nods: readonly string[]
  /** Asks one thing after the other, instead of letting the trainee report. */
  eager?: boolean
  /** Said to what called for no other answer, before the next question. */
  heard?: string
  /** Asked for an opinion, wants to hear the trainee's first. */
  teaches?: boolean
  /** Takes over what is to be done, and says it back. */
  heeds?: boolean
  /** Doesn't know words of the trade. */
  layman?: boolean
  /** Is the patient: whoever he calls "他" is somebody else. */
  himself?: boolean
  /** Said once, when nothing is missing any more. */
  cleared: string
  /** Said when the trainee closes: with everything told, and with something open, "…" being what. */
  done: string
  open: string
  /** Several people speak, each on a line of their own. */
  voices?: boolean
}

export type Maker = (file: CaseFile, patient: Patient) => Script

/** What the case file of a well-known illness adds to a scene. */
export const asked = (talks: readonly Talk[] = []): Item[] =>
  talks.map(([label, words, ask]) => ({ label, by: [], of: [[label, words]], ask }))

/** How long it has lasted. */
export const span: Told = [
  '时间',
  '\\d+ ?(多|来)?个?(多|半)?(天|小时|周|月|年|分钟|钟头|礼拜|星期)|[一二两三四五六七八九十半几]+个?(多)?(天|小时|分钟|钟头|周|月|年|礼拜|星期)|昨|今早|今天|前天|上周|上个月|半夜|早上',
]
