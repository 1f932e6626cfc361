import { appendix } from './appendix'
import { infarction } from './infarction'
import { ketoacidosis } from './ketoacidosis'
import { pneumonia } from './pneumonia'
import type { TeachingRecord } from './record'
import { ureter } from './ureter'
import { varices } from './varices'

/** The easy ones first. */
export const teachingRecords: TeachingRecord[] = [
  ureter,
  pneumonia,
  appendix,
  ketoacidosis,
  infarction,
  varices,
]
