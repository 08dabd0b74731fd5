import { back, onEnter } from '@/ui/navigation'
import { once } from '@/ui/waiting'
import { currentGateway } from './registration/registration'
import { leadToList } from './registration/step'
import { SENT } from './registration/submission'

export function ServiceApplySubmitCtrl({ response }: { response?: string }) {
  const { hasPictures, hasZeroFeeHints } = currentGateway()
  const isSent = response === SENT
  onEnter(() => response || leadToList())

  return { isSent, showsHints: isSent && !!hasZeroFeeHints, finish: once(() => back(hasPictures ? 4 : 3)) }
}
