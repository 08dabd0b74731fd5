/** "doesNotKnow": it pays, and reports the payment as in progress. "neverAnswers": it pays, and reports nothing. */
export type AlipayBehaviour = 'pays' | 'cancels' | 'fails' | 'doesNotKnow' | 'neverAnswers'

/** The merchant's own Alipay app, with which they buy from the platform. */
export const createAlipayApp = () => ({ does: 'pays' as AlipayBehaviour })

export type AlipayApp = ReturnType<typeof createAlipayApp>
