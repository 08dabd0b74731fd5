import type { Fields } from '../fields.ts'

/** Goods names that make an invoice go wrong, for every merchant. */
export const TRIGGERS = {
  /** The tax device refuses the invoice. */
  refused: '测试拒绝',
  /** The tax device issues it only after 40 s. */
  late: '测试延迟',
  /** The limit check passes, and the invoice is held for approval. */
  held: '测试超限',
}

export const triggers = (trigger: keyof typeof TRIGGERS, lines: Fields[]) =>
  lines.some(({ spmc }) => spmc === TRIGGERS[trigger])
