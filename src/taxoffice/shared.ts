import type { GatewayLog } from '@/invoiceGateway/askBackEnd'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import type { AskResult } from '@/services/ask'
import type { LoadState } from '@/ui/loadState'
import { textOf } from '@/ui/text'

/** The first option of a picker: choosing it takes the choice back. */
export const noChoice = (text = '请选择') => ({ text, value: '' })

/** A log entry at level 5, whatever the failure says. */
export const errorLog = (title: string, scene: string, more: Pick<GatewayLog, 'refer' | 'sentAs'>): GatewayLog => ({
  title,
  scene,
  level: 5,
  ...more,
})

/** Only a lost load offers a retry: a refusal is an answer, and the screen then shows what it has. */
export const stateAfter = ({ outcome }: AskResult<unknown>): LoadState => (outcome === 'lost' ? 'failed' : 'done')

const TYPE_NAMES = new Map<string, string>([
  [INVOICE_TYPE.roll, '增值税卷式发票'],
  [INVOICE_TYPE.electronic, '增值税电子发票'],
  [INVOICE_TYPE.ordinary, '增值税平推发票'],
  [INVOICE_TYPE.special, '增值税专用发票'],
])

/** An invoice type as the tax office's screens call it; any other code stands for itself. */
export const typeName = (fplxdm: unknown) => TYPE_NAMES.get(textOf(fplxdm)) ?? textOf(fplxdm)
