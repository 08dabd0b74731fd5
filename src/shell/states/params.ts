import { param } from '@/ui/navigation'

// The types that most parameters have.
export const text = param<string>()
export const code = param<string | number>()
export const record = param<object>()
