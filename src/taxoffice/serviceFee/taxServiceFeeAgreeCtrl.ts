import { computed, reactive, shallowRef } from 'vue'
import { ask, isFailure, showFailure } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { PayAgreementReply, PayAgreementRequest } from '@/services/replies/taxOffice'
import { thisSession } from '@/session/session'
import { platformMerchantId } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import type { LoadState } from '@/ui/loadState'
import { onEnter } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { NOTICE, showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { noChoice, stateAfter } from '../shared'

type Agreement = NonNullable<PayAgreementReply['userinfo']>

const SUBMITTING = '提交中...'
const isOpenAgreement = ({ status }: Agreement) => textOf(status) === '1'

// Nothing here is logged: the requests hold a bank card and an identity number.
export function taxServiceFeeAgreeCtrl() {
  const merchantId = textOf(platformMerchantId())
  /** In the order in which the fields are sent. */
  const signParams = reactive({
    mid: merchantId,
    userid: merchantId,
    isLedro: 'isLedro',
    account: '',
    xyh: '',
    lsh: '',
    cardno: '',
    mobile_no: '',
    idcard: '',
    smscode: '',
    autoCharge: '0',
    orgId: '',
  })
  const state = shallowRef<LoadState>('idle')
  const isSign = shallowRef(false)
  const orgList = shallowRef<{ value: string; text: string }[]>([])

  const askAgreement = (options: { loading?: string; alert?: string } = {}) =>
    ask(AccountCenter.getPayAgreeMerchantInfo({ merchantId }), {
      ...options,
      read: (reply) => ({
        agreement: reply.userinfo ?? {},
        institutions: asList(reply.orgList).map(({ value, text }) => ({ value: textOf(value), text: textOf(text) })),
      }),
    })

  function show(agreement: Agreement): void {
    isSign.value = isOpenAgreement(agreement)
    if (agreement.status === undefined) return
    Object.assign(signParams, {
      orgId: textOf(agreement.orgid),
      account: textOf(agreement.account),
      userid: textOf(agreement.userId) || merchantId,
      xyh: textOf(agreement.protocolNo),
      lsh: textOf(agreement.mchntSsn),
      cardno: textOf(agreement.cardno),
      mobile_no: textOf(agreement.mobileNo),
      idcard: textOf(agreement.idcard),
      autoCharge: textOf(agreement.autoCharge) || '0',
      smscode: '',
    })
  }

  async function load(): Promise<void> {
    state.value = 'loading'
    const answer = await askAgreement({ loading: '加载中...', alert: NOTICE })
    state.value = stateAfter(answer)
    if (answer.outcome !== 'done') return
    orgList.value = answer.reply.institutions
    show(answer.reply.agreement)
  }
  onEnter(load)

  /** Loads the agreement again, and tells whether its status has changed. If it hasn't, what was typed stays. */
  async function reload(): Promise<boolean> {
    const answer = await askAgreement()
    if (answer.outcome !== 'done' || isOpenAgreement(answer.reply.agreement) === isSign.value) return false
    show(answer.reply.agreement)
    return true
  }

  const changeStatus = once((request: PayAgreementRequest, success: string) =>
    withLoading(SUBMITTING, async () => {
      const same = thisSession()
      const answer = await ask(AccountCenter.signAutoPay(request))
      const hasChanged = (answer.outcome === 'done' || answer.outcome === 'lost') && (await reload())
      if (!same()) return
      // After a change the button does the opposite, so the message must not suggest a retry.
      if (answer.outcome === 'done' || hasChanged) void showAlert(success)
      else if (isFailure(answer)) void showFailure(answer, NOTICE)
    }),
  )

  const isComplete = () =>
    passes(
      [signParams.orgId, '请选择收款机构'],
      [signParams.account, '请输入银行账号'],
      [signParams.cardno, '请输入银行卡号'],
      [signParams.mobile_no, '请输入手机号'],
      [signParams.idcard, '请输入身份证'],
    )

  async function sendCode(): Promise<boolean> {
    if (!isComplete()) return false
    const request = AccountCenter.signAutoPay({ ...signParams, action: 'sendsms' })
    const { outcome } = await ask(request, { loading: '发送中...', alert: NOTICE })
    if (outcome === 'done') void showAlert('验证码已发送')
    return outcome === 'done'
  }

  async function signAutoPay(): Promise<void> {
    if (isComplete() && passes([signParams.smscode, '验证码不合法'])) await changeStatus({ ...signParams }, '开通成功')
  }

  const closeSign = () => changeStatus({ userid: signParams.userid, status: 0, action: 'close' }, '关闭成功')

  async function signAutoCharge(on: boolean): Promise<boolean> {
    const request = AccountCenter.signAutoPay({ userid: signParams.userid, auto_charge: on ? 1 : 0, action: 'edit' })
    const { outcome } = await ask(request, { loading: SUBMITTING, alert: NOTICE })
    if (outcome !== 'done') return false
    signParams.autoCharge = on ? '1' : '0'
    void showAlert('', { title: on ? '自动扣费已开启' : '自动扣费已关闭' })
    return true
  }

  return {
    signParams,
    state,
    load,
    isSign,
    institutions: computed(() => [noChoice('请选择所属机构'), ...orgList.value]),
    chargesAutomatically: computed(() => signParams.autoCharge === '1'),
    sendCode,
    signAutoPay,
    closeSign,
    signAutoCharge,
  }
}
