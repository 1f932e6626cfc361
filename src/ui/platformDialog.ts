// The browser's own windows, behind promises so that every caller stays as it is when they are exchanged.

export const platformAlert = async (text: string) => window.alert(text)
export const platformConfirm = async (text: string) => window.confirm(text)
export const platformPrompt = async (text: string, initial = '') => window.prompt(text, initial)
