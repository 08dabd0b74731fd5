import type { Directive } from 'vue'

/** For Vant's pickers. Their wheels are `<ul>`s of buttons, which a screen reader would announce as empty lists. */
export const vWheels: Directive<HTMLElement> = (picker) => {
  for (const wheel of Array.from(picker.querySelectorAll('ul'))) wheel.setAttribute('role', 'group')
}
