export { default as PhoneCheckForm } from './phone/PhoneCheckForm.vue'
export { usePhoneCheck } from './phone/usePhoneCheck'
