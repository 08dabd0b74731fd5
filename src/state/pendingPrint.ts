import { reactive } from 'vue'
import { onNewSession } from '@/session/session'

const NONE = { printSimekyInvoiceAgain: false, printCodeInvoiceAgain: false }

/** What waits for a bluetooth printer: a SIM-key invoice, a self-service ticket. The pairing screen sets them. */
export const pendingPrint = reactive({ ...NONE })
onNewSession(() => Object.assign(pendingPrint, NONE))
