import { hear, type Clause, type ClauseAct, type Context } from './listener/hear'
import { namesIn } from './listener/words'
import { plain } from './listener/plain'
import { isSymptom, type SymptomId } from './symptoms'

export interface Heard {
  clauses: readonly Clause[]
  acts: readonly ClauseAct[]
  questions: readonly Clause[]
  /** Nothing that a person could make sense of. */
  babble: boolean
}

/** What a line says and asks, whoever hears it. */
export function listen(line: string, context?: Context): Heard {
  const clauses = hear(line, context)
  return {
    clauses,
    acts: [...new Set(clauses.map(({ act }) => act))],
    questions: clauses.filter(({ act }) => act === 'ask'),
    babble: !/[一-鿿]|[a-z]{3}/i.test(line),
  }
}

/** The symptoms that a text speaks of, and whether it denies them. */
export function mentions(text: string) {
  return text.split(/[,，。;；!?！？]/).flatMap((phrase) => {
    const words = plain(phrase)
    return namesIn(words).flatMap(({ id, kind, start }) =>
      kind === 'symptom' && isSymptom(id)
        ? [
            {
              symptom: id as SymptomId,
              denied:
                /(没有?|无|不|否认)[^,，]{0,4}$/.test(words.slice(0, start)) || /^(没有?|无|不)/.test(words),
            },
          ]
        : [],
    )
  })
}
