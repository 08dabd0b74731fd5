import type { Fields } from '../fields.ts'

/** Goods names that make an invoice go wrong, for every merchant. */
export const TRIGGERS = {
  refused: { name: '测试拒绝', about: 'the tax device refuses the invoice' },
  late: { name: '测试延迟', about: 'the tax device issues it only after 40 s' },
  held: { name: '测试超限', about: 'the limit check passes, and the invoice is held for approval' },
}

export const triggers = (trigger: keyof typeof TRIGGERS, lines: Fields[]) =>
  lines.some(({ spmc }) => spmc === TRIGGERS[trigger].name)
