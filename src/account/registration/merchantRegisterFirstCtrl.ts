import { computed, reactive, shallowRef } from 'vue'
import { codeSent } from '@/account/forms/smsCode'
import { isMainEdition } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { isZero } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { passes } from '@/ui/forms/formRules'
import { regExpDialledPhone } from '@/ui/forms/patterns'
import { useOpening } from '@/ui/opening'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { areas } from './areas'
import {
  merchantRegisterKorvel,
  merchantRegisterQuendal,
  EMPTY_REGISTRATION_FORM,
  type RegistrationForm,
} from './register'

const UNKNOWN = -1
const PARTNER = 0
const OWN = 1

/** Registers a merchant on the platform that the invite code belongs to. */
export function merchantRegisterFirstCtrl() {
  const FormTable = reactive<RegistrationForm>({ ...EMPTY_REGISTRATION_FORM })
  const merchantPlatform = shallowRef(UNKNOWN)
  const hasAgreement = shallowRef(false)
  const { allProvincesRegister, citiesRegister, initArea, switchArea } = areas()
  let korvelMerchantRegisterToken: string | undefined

  const thisOpening = useOpening('RegisterModal', () => {
    Object.assign(FormTable, EMPTY_REGISTRATION_FORM)
    merchantPlatform.value = UNKNOWN
    hasAgreement.value = isMainEdition()
    void initArea()
  })

  /** Asks the partner's platform first. Gives its service number along when the code is one of theirs. */
  async function InviteCode(same: () => boolean): Promise<{ serviceNumber?: string } | undefined> {
    const { inviteCode } = FormTable
    if (!passes([inviteCode, '请填写正确的邀请码'])) return undefined
    const options = { loading: true, wanted: same, done: isZero }
    const partner = await ask(EventReport.checkQdBD({ inviteCode }), options)
    if (partner.outcome === 'dropped') return undefined
    if (partner.outcome === 'done') {
      merchantPlatform.value = PARTNER
      return { serviceNumber: partner.reply.result?.email }
    }
    const own = await ask(EventReport.checkKorvelBD({ inviteCode }), options)
    if (own.outcome === 'dropped') return undefined
    if (own.outcome === 'done') {
      merchantPlatform.value = OWN
      // The list that was fetched at the opening may have failed to come.
      if (!allProvincesRegister.value.length) void initArea()
      return {}
    }
    const lost = [partner, own].find(({ outcome }) => outcome === 'lost')
    void showAlert(lost?.text ?? '邀请码不正确')
    return undefined
  }

  const checkInviteCode = once(() => InviteCode(thisOpening()))

  const merchantRegister = once(async () => {
    const same = thisOpening()
    const invited = await InviteCode(same)
    if (!invited) return
    if (merchantPlatform.value === OWN) await merchantRegisterKorvel(FormTable, korvelMerchantRegisterToken, same)
    else await merchantRegisterQuendal(FormTable, invited.serviceNumber, same)
  })

  const isPhone = () => passes([regExpDialledPhone.test(FormTable.telnumber), '手机号不能为空'])

  async function verifycodeForgetPsd(): Promise<boolean> {
    if (!isPhone()) return false
    const { telnumber, inviteCode } = FormTable
    const asked = EventReport.verifycodeForRegister({ telnumber, inviteCode, type: '2' })
    const sent = await codeSent(asked, { wanted: thisOpening(), tokenKey: 'ForgetPsd_Token' })
    if (sent) korvelMerchantRegisterToken = LocalStore.get('ForgetPsd_Token')
    return sent
  }

  async function verifycodeMerchantQuendal(): Promise<boolean> {
    if (!isPhone()) return false
    return codeSent(EventReport.getQdCode({ username: FormTable.telnumber }), {
      wanted: thisOpening(),
      done: isZero,
      words: { from: 'errmsg' },
    })
  }

  function chooseProvince(province: string | number): void {
    Object.assign(FormTable, { province, city: undefined })
    void switchArea('2', province)
  }

  return {
    FormTable,
    isOwn: computed(() => merchantPlatform.value === OWN),
    isPartner: computed(() => merchantPlatform.value === PARTNER),
    isRegisted: computed(() => !!FormTable.inviteCode && !!FormTable.telnumber),
    hasAgreement,
    allProvincesRegister,
    citiesRegister,
    chooseProvince,
    hideMerchantRegisteModal: () => hideDialog('RegisterModal'),
    checkInviteCode,
    merchantRegister,
    verifycodeForgetPsd,
    verifycodeMerchantQuendal,
  }
}
