/*
 * Keeps the catalogue of drawings and hands them out under file names that are hashes of their own
 * names. pictureAddress makes the address for a name, and pictureIn leads from the requested file
 * back to the name and draws the picture then. Only the table from file to name is prepared on
 * loading; no finished picture is kept.
 */
import { hash } from '../dice'
import { brainWaves, ecg, lungCurve } from './curves'
import { abdomenFilm, chestFilm, jointFilm, limbFilm, spineFilm } from './films'
import { scope } from './scopes'
import { bellySlice, chestSlice, headSlice } from './slices'
import { heartUltrasound, ultrasound } from './sounds'

/**
 * The entries are functions, so nothing is drawn until a picture is asked for. A new line here is
 * enough to give a drawing its address, and a changed key changes that address.
 */
const DRAWINGS: Record<string, () => string> = {
  'chest-plain': () => chestFilm(),
  'chest-right-lower': () => chestFilm({ patch: true }),
  'chest-big-heart': () => chestFilm({ bigHeart: true }),
  'chest-air': () => chestFilm({ air: true }),
  'chest-long': () => chestFilm({ long: true }),
  'chest-ct-plain': () => chestSlice(),
  'chest-ct-right': () => chestSlice('patch'),
  'chest-ct-cave': () => chestSlice('cave'),
  'abdomen-plain': () => abdomenFilm(),
  'abdomen-levels': () => abdomenFilm(true),
  'abdomen-ct-plain': () => bellySlice(),
  'abdomen-ct-tube': () => bellySlice('tube'),
  'abdomen-ct-sac': () => bellySlice('sac'),
  'abdomen-ct-loops': () => bellySlice('loops'),
  'abdomen-ct-blur': () => bellySlice('blur'),
  'limb-plain': () => limbFilm(),
  'limb-break': () => limbFilm(true),
  'spine-plain': () => spineFilm(),
  'spine-mri-plain': () => spineFilm(true),
  'spine-mri-bulge': () => spineFilm(true, true),
  'joint-mri-plain': () => jointFilm(),
  'head-plain': () => headSlice(),
  'head-pale': () => headSlice('pale'),
  'head-crescent': () => headSlice('crescent'),
  'head-mri-plain': () => headSlice('plain', true),
  'head-mri-bright': () => headSlice('plain', true, true),
  'ultrasound-plain': () => ultrasound(),
  'ultrasound-tube': () => ultrasound('tube'),
  'ultrasound-stone': () => ultrasound('stone'),
  'ultrasound-ring': () => ultrasound('ring'),
  'heart-ultrasound-plain': () => heartUltrasound(),
  'heart-ultrasound-weak': () => heartUltrasound(true),
  'ecg-plain': () => ecg(),
  'ecg-anterior': () => ecg('anterior'),
  'ecg-irregular': () => ecg('irregular'),
  'lung-curve-plain': () => lungCurve(),
  'lung-curve-low': () => lungCurve(true),
  'eeg-plain': brainWaves,
  'scope-plain': () => scope(),
  'scope-crater': () => scope('crater'),
  'scope-stripes': () => scope('stripes'),
}

// An address must not tell what its picture shows.
const fileOf = (name: string) => `${hash(name).toString(36)}.svg`
/**
 * A hash cannot be turned back into its name, hence this table. Names must hash differently, since
 * of two with the same file only the later would be found.
 */
const byFile = new Map(Object.keys(DRAWINGS).map((name) => [fileOf(name), name]))

export const isDrawing = (name: string) => name in DRAWINGS
/**
 * The name is not checked here; isDrawing is there for that.
 */
export const pictureAddress = (name: string) => `/api/consultation/pictures/${fileOf(name)}`
/**
 * Draws anew on each call and gives null for a file that is not in the table.
 */
export const pictureIn = (file: string) => DRAWINGS[byFile.get(file) ?? '']?.() ?? null
export const drawingNames = Object.keys(DRAWINGS)
