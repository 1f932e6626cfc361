// Draws src/ui/icons.ts from the outline set of the npm package @tabler/icons.
// Usage, with the package unpacked (npm pack, tar xzf) outside the project: node scripts/icons.mjs /tmp/package
import { readFileSync, writeFileSync } from 'node:fs'
import { format, resolveConfig } from 'prettier'

/**
 * An icon gets at most this many strings. One drawn with 8 paths keeps its first 5, and the other
 * 3 are joined into the sixth.
 */
const MOST_PATHS = 6
const TARGET = 'src/ui/icons.ts'

/** Our name and, where it differs, the set's name. */
const NAMES = `
calendar clock document:file-text chevronRight:chevron-right chevronDown:chevron-down chevronUp:chevron-up check
close:x circle help:help-circle plus minus cart:shopping-cart search grid:layout-grid trash alert:alert-triangle
info:info-circle flag trophy target sparkles play:player-play pause:player-pause stop:player-stop
arrowLeft:arrow-left arrowRight:arrow-right swap:arrows-exchange keyboard bell medal wallet user users activity bed
clipboard medicalRecord:report-medical pencil refresh home bolt beaker:flask chat:message chatDots:message-dots
bookOpen:book chartBar:chart-bar mic:microphone bag:shopping-bag shield stethoscope pill robot bone lungs
tooth:dental ear kidney baby:baby-carriage syringe:vaccine ribbon:ribbon-health drop:droplet radiation:radioactive
venus:gender-female star bookmark heart eye eyeOff:eye-off thumbUp:thumb-up thumbDown:thumb-down
checkCircle:circle-check xCircle:circle-x ban bulb hourglass inbox megaphone:speakerphone newspaper:news lock key
logout scroll:script settings wrench:tool headset phone smartphone:device-mobile building crown
creditCard:credit-card graduationCap:school tag folder image:photo camera film:movie paperclip upload download
package receipt printer ticket gift pin hash save:device-floppy undo:arrow-back-up trendingUp:trending-up
gem:diamond sprout:seedling globe:world compass dice:dice-5 fire:flame rocket laptop:device-laptop microscope virus
brain puzzle palette plug scissors cake hand:hand-stop faceFrown:mood-sad infinity mapPin:map-pin
masks:masks-theater database scale calculator banknote:cash-banknote siren:urgent sliders:adjustments-horizontal
layers:stack-2 columns chartPie:chart-pie gauge sort:arrows-sort sortUp:sort-ascending sortDown:sort-descending
chevronLeft:chevron-left arrowUp:arrow-up arrowDown:arrow-down list send menu:menu-2 filter sun wifi
wifiOff:wifi-off snowflake cloud quote link externalLink:external-link share more:dots qrcode apple dna:dna-2 volume
volumeOff:volume-off waveform bluetooth fingerprint
`

/**
 * Drawings made here win over the set, so their names are never looked up in it.
 */
const OWN = {
  kidney: [
    'M14 3c4.4 0 7 3.9 7 8.8S18.2 21 13.9 21c-2.6 0-4.4-1.6-4.4-3.8 0-2.4 2-3.2 2-5.2s-2-2.8-2-5.2C9.5 4.6 11.4 3 14 3z',
    'M11.5 12H8a4 4 0 0 0-4 4v5',
    'M15 10.5l2-1.5',
    'M15 13.5l2 1.5',
  ],
}

/**
 * The folder of the unpacked package. Everything is read from it before the target is written, so
 * a wrong folder stops the script and leaves the old icons in place.
 */
const folder = process.argv[2]
const drawings = JSON.parse(readFileSync(`${folder}/tabler-nodes-outline.json`, 'utf8'))
const licence = readFileSync(`${folder}/LICENSE`, 'utf8').trim()

/**
 * An entry without a colon has no source, and the default then takes our own name: check is looked
 * up as check, close as x.
 */
function pathsOf(name, source = name) {
  if (OWN[name]) return OWN[name]
  const paths = drawings[source].map(([tag, { d }]) => {
    // Only paths can be kept as bare strings. Each must start with a capital M, an absolute move,
    // because a relative one would start from the end of the stroke it is joined to.
    if (tag !== 'path' || !d.startsWith('M')) throw new Error(`${source}: a drawing that can't be taken over`)
    // In path data a minus sign already parts two numbers, so the space before it can go: "l2
    // -1.5" becomes "l2-1.5".
    return d.replaceAll(' -', '-')
  })
  // a path may hold several strokes, so the ones that are too many share the last
  return [...paths.slice(0, MOST_PATHS - 1), paths.slice(MOST_PATHS - 1).join('')].filter(Boolean)
}

/**
 * Any white space parts the entries, so the line breaks in the list mean nothing. A name given
 * twice would keep its later drawing.
 */
const icons = Object.fromEntries(
  NAMES.trim()
    .split(/\s+/)
    .map((entry) => entry.split(':'))
    .map(([name, source]) => [name, pathsOf(name, source)]),
)

/**
 * The licence text goes along into the header of the written file, which is why it is read from
 * the package.
 */
const file = `/*
Written by scripts/icons.mjs. The drawings, all but the kidney, come from Tabler Icons:

${licence}
*/

/** Strokes of each icon on a grid of 24 by 24. */
export const ICONS = ${JSON.stringify(icons)} satisfies Record<string, string[]>

export type IconName = keyof typeof ICONS
`
// The project's formatting rules are looked up for the target's path, and filepath tells Prettier
// to parse it as TypeScript.
writeFileSync(TARGET, await format(file, { ...(await resolveConfig(TARGET)), filepath: TARGET }))
console.log(`${Object.keys(icons).length} icons`)
