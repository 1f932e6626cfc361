export { default as PhoneCheckForm } from './phone/PhoneCheckForm.vue'
export { default as PhoneCodeField } from './phone/PhoneCodeField.vue'
export { usePhoneCheck } from './phone/usePhoneCheck'
