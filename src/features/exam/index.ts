// The inputs know no question of ours, so that papers with answers of another form can use them too.
export { default as BlankInput } from './question/inputs/BlankInput.vue'
export { default as ChoiceInput } from './question/inputs/ChoiceInput.vue'
export { default as EssayInput } from './question/inputs/EssayInput.vue'
export { default as TrueFalseInput } from './question/inputs/TrueFalseInput.vue'
export { default as AnswerReviewCard } from './question/AnswerReviewCard.vue'
export { default as ExamQuestion } from './question/ExamQuestion.vue'
export { default as QuestionPictures } from './question/QuestionPictures.vue'
export { default as OptionBox } from './question/OptionBox.vue'
