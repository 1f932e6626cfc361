import type { Component } from 'vue'

type Load = () => Promise<{ default: Component }>

const files = new Map(
  Object.entries(import.meta.glob<{ default: Component }>('../panels/*.vue')).map(([file, load]) => [
    file.replace(/.*\/(\w+)\.vue$/, '$1'),
    load as Load,
  ]),
)

/** Fetches a panel by the name of its file; nothing while the file is still to come. */
export const panelNamed = (name: string) => files.get(name)

/** The file that runs the open paper over the whole screen. */
export const TAKING = 'ExamTaking'
