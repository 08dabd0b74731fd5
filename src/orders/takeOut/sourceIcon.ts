import type { Code } from '@/session/user'

const COLORS = new Map(Object.entries({ 1: '#1677ff', 2: '#e58a00', 4: '#7a5af5', 5: '#07a554', 6: '#d4380d' }))

/** The Vant icon of the platform that an order came from, with its colour. */
export const sourceIconOf = (orderSource: Code | null | undefined) => ({
  icon: 'bag',
  iconColor: COLORS.get(String(orderSource)) ?? '#8b93a1',
})
