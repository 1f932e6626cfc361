export { default as VoiceInputButton } from './VoiceInputButton.vue'
