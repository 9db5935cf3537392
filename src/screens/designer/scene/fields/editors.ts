/*
 * Extends the shared widget editors with a component for each kind of form field; the form keys
 * come after the spread, so they win over equal ones.
 */
import { h, type FunctionalComponent } from 'vue'
import { widgetEditors } from '../../widgets/editors'
import FormAddress from './FormAddress.vue'
import FormCalendar from './FormCalendar.vue'
import FormChoice from './FormChoice.vue'
import FormInput from './FormInput.vue'
import FormNumber from './FormNumber.vue'
import FormOrder from './FormOrder.vue'
import FormTime from './FormTime.vue'
import FormUpload from './FormUpload.vue'

/**
 * `multiple` follows the spread, so no passed prop can turn the checkbox editor back into a single
 * choice.
 */
const MultipleChoice: FunctionalComponent = (props) => h(FormChoice, { ...props, multiple: true })

export const sceneEditors = {
  ...widgetEditors,
  'form-address': FormAddress,
  'form-order': FormOrder,
  'form-input': FormInput,
  'form-radio': FormChoice,
  'form-checkbox': MultipleChoice,
  'form-number': FormNumber,
  'form-upload': FormUpload,
  'form-calendar': FormCalendar,
  'form-time': FormTime,
}
