/*
 * Lists the medical scales and lets the server compute a result from answers.
 */
import { get, post, type Id } from './call'

export const medicalCalculatorAPI = {
  scales: () => get('/medical-calculators/scales'),
  computeScale: (scale_id: Id, answers: unknown) =>
    post('/medical-calculators/scales/compute', { scale_id, answers }),
}
