import { computed } from 'vue'
import { EventReport } from '@/services/operations/EventReport'
import { back, go, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { useChecks, type Check } from '../form/checks'
import { stepRegistration } from '../registration/registration'
import { fieldsOf, type GateWayField } from '../registration/schema'
import { useStep } from '../registration/step'
import { SEND_FAILED, SENT, openResultScreen, submit } from '../registration/submission'
import { addPhoto, picturesOf } from './pictures'

export type ImageField = Pick<GateWayField, 'id' | 'title'>

const LACKING = '所有*的图片项均需选择上传，请重试！'

export function MerchantEletrInfoCtrl({ hasCert = '' }: { hasCert?: string }) {
  const isOpen = whileOpen()
  const registration = stepRegistration()
  const { gateway, schemas, ext } = registration
  const { state, load } = useStep(registration, 'pictures')
  const { faulty, check } = useChecks()

  const skipped = ['ext1', ...(gateway.skippedPictures?.[hasCert] ?? [])]
  const imgFields = computed(() =>
    fieldsOf(schemas.pictures?.images ?? {})
      .filter(({ id }) => !skipped.includes(id))
      .sort((a, b) => (a.id < b.id ? -1 : 1))
      .map((field) => ({ ...field, data: picturesOf(registration, field.id) })),
  )

  const openCarousel = ({ id, title }: ImageField) => go('registerPicCarousel', { imageField: { id, title } })
  const open = once((field: ImageField) =>
    picturesOf(registration, field.id).length ? openCarousel(field) : addPhoto(registration, field.id, isOpen),
  )

  function send() {
    const checks = imgFields.value.map(({ id, required, data }): Check => [!required || data.length > 0, LACKING, id])
    if (!check(checks)) return undefined
    const { merchantid } = registration
    return EventReport.commit({ gateWay: gateway.id, unionMerchantId: merchantid, terminalType: 1, ext1: ext.ext1 })
  }

  const tell = (response: string) => (isOpen() ? openResultScreen(response) : showAlert(`支付进件${response}`))
  const commit = () => submit(registration, { send, onSubmitted: () => tell(SENT), onRefused: () => tell(SEND_FAILED) })
  const returnGateWayListWherePic = () => back(3)

  return {
    registration,
    state,
    load,
    imgFields,
    faulty,
    open,
    button: computed(() => (registration.readOnly ? '完 成' : '提交')),
    finish: once(() => (registration.readOnly ? returnGateWayListWherePic() : commit())),
  }
}
