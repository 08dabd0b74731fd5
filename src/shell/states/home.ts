/*
 * Registers the home, message, management, authorisation and account screens by name. Each entry
 * gives `screen` a path and a function holding a dynamic import, so a template's module is
 * requested when that function is called. Key and path are separate names: `messageCenter` lies at
 * `/msgCenter` and 'tab.dash' at `/tab/dash`, so a change to one doesn't carry over to the other.
 */
import type { AuthRecord } from '@/home/authorisations/authorisations'
import { param, screen } from '@/ui/navigation'
import { code } from './params'

/**
 * Left without a type annotation so that TypeScript keeps the exact keys and parameter types; a
 * `Record<string, …>` would lose them. Plain values under `params` carry a starting value, such as
 * 0 for `tabNo` or false for `isLogined`, and `item` of `authDetail` starts from `{}`, hence the
 * `Partial`. The three 'tab.' entries are the ones with `tab: true`.
 */
export const homeStates = {
  'tab.dash': screen('/tab/dash', () => import('@/home/templates/homePage.vue'), { tab: true }),
  messageCenter: screen('/msgCenter', () => import('@/home/messages/templates/messageCenter.vue'), {
    params: { tabNo: 0 },
    keep: true,
  }),
  sysMsgList: screen('/sysMsgList', () => import('@/home/messages/templates/sysMsgListView_new.vue')),
  quaryThirdOrderMsg: screen('/quaryThirdOrderMsg', () => import('@/home/messages/templates/thirdOrderMsgView.vue')),
  queryVovudOruSystemMsg: screen(
    '/queryVovudOruSystemMsg',
    () => import('@/home/messages/templates/vovudOruSystemMsgView.vue'),
  ),
  quaryExcessInvoiceMsg: screen(
    '/quaryExcessInvoiceMsg',
    () => import('@/home/messages/templates/excessInvoiceMsgView.vue'),
  ),
  'tab.statistic': screen('/tab/statistic', () => import('@/home/reports/templates/tab-statistic.vue'), {
    keep: true,
    tab: true,
  }),
  'tab.management': screen('/tab/management', () => import('@/home/templates/tab-management.vue'), {
    keep: true,
    tab: true,
  }),
  settingMng: screen('/settingMng', () => import('@/home/templates/settingMng.vue'), { keep: true }),
  merchantSettingMng: screen('/merchantSettingMng', () => import('@/home/management/templates/merchantSettingMng.vue')),
  EmployeeMng: screen('/EmployeeMng', () => import('@/home/management/templates/employeeMng.vue'), { keep: true }),
  EmployeeMngAdd: screen('/EmployeeMngAdd', () => import('@/home/management/templates/employeeMngAdd.vue'), {
    params: { staffid: code },
  }),
  aboutVovudoru: screen('/aboutVovudoru', () => import('../about/templates/about.vue'), { keep: true }),
  authList: screen('/authList', () => import('@/home/authorisations/templates/AuthList.vue'), { keep: true }),
  authDetail: screen('/authDetail', () => import('@/home/authorisations/templates/AuthDetail.vue'), {
    params: { item: param<Partial<AuthRecord>>({}) },
    keep: true,
  }),
  msgConfig: screen('/msgConfig', () => import('@/home/messages/templates/msgConfig.vue'), { keep: true }),
  updatePassWord: screen('/updatePassWord', () => import('@/account/recovery/templates/merchanteUpdatePsd.vue')),
  merchantRegisterThird: screen(
    '/merchantRegisterThird',
    () => import('@/account/registration/templates/merchantRegisterThird_new.vue'),
    { params: { isLogined: false } },
  ),
  customerService: screen('/customerService', () => import('../about/templates/customerService.vue'), { keep: true }),
  legalValueAdd: screen('/legalValueAdd', () => import('@/home/legal/templates/valueAdd.vue'), { keep: true }),
}
