import { reactive, shallowRef } from 'vue'
import { onNewSession } from '@/session/session'
import type { Code } from '@/session/user'

/** A number or its decimal text; the empty text where there is none. */
export type Amount = string | number

/** A goods line of the form, whose price and amount include tax. Further fields of its goods code travel along. */
export interface InvoiceLine {
  /** 0 a normal line, 2 a discounted line, 1 its discount line. */
  fphxz: 0 | 1 | 2
  spmc: string
  /** The short name of the tax classification. */
  spbmjc: string
  /** Unit price. */
  dj?: Amount
  /** Quantity. */
  spsl?: Amount
  /** Amount. */
  je: Amount
  /** Tax. */
  se: Amount
  /** Tax rate as a fraction. */
  sl: Amount
  /** Discount in percent. */
  spzk?: Amount
  /** The discount line. It is never a member of the list itself. */
  zkelectgroodsobj?: InvoiceLine
  /** Specification. */
  ggxh?: string
  /** The unit, and the goods code's own, which counts until the line is edited. */
  dw?: string
  jldw?: string
  /** The rates that the goods code allows, joined by "、". */
  kysl?: string
  /** Net price and net amount of a reversed line. They are sent as they are, until its figures are edited. */
  fsdj?: Amount
  fsje?: Amount
  /** As in the goods record: code, sub-code, whether its price includes tax, and the preferential policy. */
  spbm?: string
  zxbm?: string
  hsbz?: string
  yhzcbs?: Code
  lslbs?: Code
  zzstsgl?: string
  /** Price and amount with tax, as a stored roll invoice has them. */
  hsdj?: Amount
  hsje?: Amount
}

/** The invoice being entered. The entry screen and the confirmation work on the same object. */
export interface InvoiceForm {
  auto_print: number
  /** The seller's taxpayer number and name. */
  nsrsbh: string
  xsfmc: string
  /** The tax device. */
  jsbh: string
  qdbz: number
  fplxdm: string
  unionMerchantId: Code
  /** "1" a negative invoice. It is set when the form is made; read it with {@link isNegativeForm}. */
  kplx: '0' | '1'
  /** Remark. */
  bz: string
  /** Payee, reviewer and issuer. */
  skr: string
  fhr: string
  kpr: string
  /** The buyer's name and taxpayer number. */
  ghdwmc: string
  ghdwsbh: string
  /** Total with tax, and total tax. */
  hjje: string
  hjse: string
  groups: InvoiceLine[]
  kprq: string
  /** The mobile number or mailbox that gets an electronic invoice. */
  sprsjh: string
  /** The buyer's address and telephone, and bank and account. */
  ghdwdzdh: string
  ghdwyhzh: string
  /** The number of the red-letter sheet. It locks the lines. */
  tzdbh: string
  order_no: string
  order_type: string
  device_type: Code | undefined
  /** Code and number of the device's next blank invoice. */
  dqfpdm: string
  dqfphm: string

  /** Who gets the paper invoice; for tax-office users only. */
  receiverContacts?: string
  receiverPhone?: string
  receiverAddress?: string
  /** "08" refined oil. */
  tspz?: string
  /** Code and number of the invoice that is reversed or converted. */
  yfpdm?: string
  yfphm?: string
  yhlx?: Code
  /** Serial number and status of the pre-application that is edited. */
  fpslh?: string
  status?: Code
  /** Of the buyer's application that is invoiced. */
  kvAppId?: Code
  fpqqlsh_3rd?: string
  kvSeq?: Code
}

export const isNegativeForm = ({ kplx }: Pick<InvoiceForm, 'kplx'>) => kplx === '1'

/** The form of the entry screen that was shown last. It is reactive. */
export const formData1 = shallowRef<InvoiceForm>()

/** By opening, since a notification can lead to a second entry screen above the first. */
let forms = new WeakMap<object, InvoiceForm>()
let lastOpening: object | undefined

/** Keeps a new form for this opening of the entry screen, and gives it back reactive. */
export function holdForm(opening: object, form: InvoiceForm): InvoiceForm {
  forms.set(opening, reactive(form))
  return resumeForm(opening)!
}

/** The form as this opening left it, unless it was dropped. */
export function resumeForm(opening: object): InvoiceForm | undefined {
  lastOpening = opening
  return (formData1.value = forms.get(opening))
}

export const isFormOf = (opening: object, form: InvoiceForm) => forms.get(opening) === form

export function dropForm(): void {
  if (lastOpening) forms.delete(lastOpening)
  formData1.value = undefined
}

onNewSession(() => {
  forms = new WeakMap()
  dropForm()
})
