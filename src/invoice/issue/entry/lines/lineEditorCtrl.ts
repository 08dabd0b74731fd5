/*
 * Runs the popup in which one invoice line is edited. When a line arrives, its values are copied
 * into `edit` as texts; each field change replaces `edit` by what `applyFieldChange` computes, and
 * `confirm` makes a new line from it for `save`. The rates on offer live in `options`, outside the
 * reactive state, and are renewed when the popup opens and before a rate is chosen.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import type { InvoiceLine } from '@/invoice/form/invoiceForm'
import { toPercent } from '@/invoice/form/lineMath'
import { chooseAction, showToast } from '@/ui/popups'
import { keyboardLift } from '@/ui/popups/keyboardLift'
import { once } from '@/ui/waiting'
import type { Entry } from '../entry'
import { isOilUnit, OIL_UNITS } from './formLines'
import { acceptedText, applyFieldChange, editedLine, editOf, type LineEdit, type NumberField } from './lineEdit'
import type { Rates } from './rates'

/** The popup "商品信息修改". It is open while it has a `line`, which stays as it is: "确定" saves a new one. */
export function lineEditorCtrl(
  props: { entry: Entry; rates: Rates; line?: InvoiceLine },
  save: (old: InvoiceLine, line: InvoiceLine) => void,
) {
  const { form, mode } = props.entry
  /** The last line, which is still seen while the popup slides away. */
  const shown = shallowRef<InvoiceLine>()
  const edit = ref({} as LineEdit)
  const { lifted, scrollUp, scrollDown } = keyboardLift()
  let options: string[] = []

  watch(
    () => props.line,
    (line) => {
      if (!line) return scrollDown()
      options = props.rates.optionsFor(line)
      shown.value = line
      edit.value = editOf(line)
      // Compared as numbers, then kept in the option's spelling: a line with 0.1 takes the option
      // "0.10", so that `chooseRate` can recognise it as unchanged.
      edit.value.sl = options.find((rate) => Number(rate) === Number(line.sl)) ?? options[0]!
      if (mode.isOil && !isOilUnit(edit.value.dw)) edit.value.dw = OIL_UNITS[0]!
    },
  )

  // One change can move other fields: a price typed while the quantity is empty sets the quantity
  // to "1" and the amount and tax with it.
  const change = (field: NumberField | 'sl', text: string) =>
    void (edit.value = applyFieldChange(edit.value, field, text, form.fplxdm))

  /** All that a number field needs. Its value is selected on a tap, so that typing replaces it. */
  const numberField = (field: NumberField) => ({
    type: 'number' as const,
    clearable: true,
    clearTrigger: 'always' as const,
    autocomplete: 'off',
    modelValue: edit.value[field],
    // Minus signs are removed, and a discount typed on from "15" to "150" falls back to "15".
    formatter: (text: string) => acceptedText(edit.value, field, text),
    'onUpdate:modelValue': (text: string) => change(field, text),
    onFocus({ target }: Event) {
      if (target instanceof HTMLInputElement) target.select()
      if (field === 'spzk' || field === 'je') scrollUp()
    },
    onBlur: scrollDown,
  })

  const chooseRate = once(async () => {
    const { line, rates } = props
    await rates.judgeSqsl()
    // The popup may have closed or got another line during the request; its `options` must not be
    // mixed with this line's.
    if (!line || props.line !== line) return
    options = rates.optionsFor(line, options)
    const chosen = await chooseAction(options.map(toPercent), '商品税率')
    // `chosen` is an index into `options`. The same rate is skipped, since `change` would compute
    // the tax anew and lose the one from a stored invoice.
    if (chosen !== undefined && options[chosen] !== edit.value.sl) change('sl', options[chosen]!)
  })

  function confirm(): void {
    if (!props.line) return
    // Nothing comes back when just one of price and quantity is filled; the edit then stays as it
    // is.
    const line = editedLine(props.line, edit.value, form)
    if (line) save(props.line, line)
    else showToast('单价和数量必须同时为空或同时不为空')
  }

  return {
    shown,
    edit,
    rate: computed(() => toPercent(edit.value.sl)),
    units: mode.isOil ? OIL_UNITS : undefined,
    lifted,
    numberField,
    chooseRate,
    confirm,
  }
}
