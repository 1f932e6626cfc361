/*
 * Gathers the written cases into two lists and passes each case through detailed on the way. Order
 * matters in both, since the cases told at length lead.
 */
import type { CaseFile } from '../../simulator/case'
import { appendix } from './appendix'
import { bowel } from './bowel'
import { branches } from './branches'
import { detailed } from './details'
import { diabetes } from './diabetes'
import { ectopic } from './ectopic'
import { gallbladder } from './gallbladder'
import { heart } from './heart'
import { internal } from './internal'
import { operating } from './operating'
import { pneumonia } from './pneumonia'
import { senses } from './senses'
import { ulcer } from './ulcer'

/** Told at length; the first ones of a department are what guests are offered. */
export const fullCases: CaseFile[] = [
  pneumonia,
  diabetes,
  ulcer,
  appendix,
  gallbladder,
  bowel,
  heart,
  ectopic,
].map(detailed)
/**
 * fullCases has been through detailed already, so only the other groups are mapped here.
 */
export const cases: CaseFile[] = [
  ...fullCases,
  ...[...internal, ...branches, ...operating, ...senses].map(detailed),
]
