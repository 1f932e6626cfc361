// Emoji joined from several characters. Editors and scripts tear them apart easily, so they stand only here.

export const MAN_DOCTOR = '\u{1F468}\u200D\u2695\uFE0F'
export const WOMAN_DOCTOR = '\u{1F469}\u200D\u2695\uFE0F'
export const HEALTH_WORKER = '\u{1F9D1}\u200D\u2695\uFE0F'
export const MAN_TEACHER = '\u{1F468}\u200D\u{1F3EB}'
export const CURLY_HAIRED_PERSON = '\u{1F9D1}\u200D\u{1F9B1}'
