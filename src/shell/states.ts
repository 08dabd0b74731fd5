import { homeStates } from './states/home'
import { invoiceStates } from './states/invoice'
import { onboardingStates } from './states/onboarding'
import { ordersStates } from './states/orders'
import { paymentStates } from './states/payment'
import { taxOfficeStates } from './states/taxOffice'

/** Every screen of the app. A name stands in one subject only. */
export const states = {
  ...homeStates,
  ...paymentStates,
  ...invoiceStates,
  ...ordersStates,
  ...taxOfficeStates,
  ...onboardingStates,
}

type StateTable = typeof states
declare module '@/ui/navigation' {
  interface Screens extends StateTable {}
}
