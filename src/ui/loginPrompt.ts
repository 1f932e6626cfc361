import LoginPromptModal from './LoginPromptModal.vue'
import { mountOnBody } from './mount'

export interface LoginPrompt {
  title?: string
  subtitle?: string
  icon?: string
  message?: string
  /** What an account brings. */
  features?: string[]
  /** Offers to go on as a guest. */
  allowContinue?: boolean
}

/** Tells a guest what is open to people with an account, and leads them to the login. */
export function promptLogin(prompt: LoginPrompt = {}) {
  const remove = mountOnBody(LoginPromptModal, { ...prompt, onClosed: () => remove() })
}
