interface Place {
  name?: unknown
  meta: { parent?: string }
}

/** The three root pages of training, which share one header. */
export const TRAINING_TABS = [
  { label: '临床场景', name: 'Consultation', path: '/consultation' },
  { label: '病历书写', name: 'MedicalCase', path: '/medical-case' },
  { label: '智能题库', name: 'Exam', path: '/exam' },
]

/** A tab is lit on its page and on the pages under it. */
export const isTrainingTabActive = ({ name, path }: (typeof TRAINING_TABS)[number], route: Place) =>
  route.name === name || `${route.meta.parent ?? ''}/`.startsWith(`${path}/`)
