/*
 * Serves fixed answers about support and versions, and a few help pages. Nothing here is stored or
 * read from the shop; only the support number and the agreement's text depend on the request.
 */
import type { Subject } from './subject.ts'

/**
 * Returns a handler rather than a Response, since a Response's body can be read only once and each
 * request needs a fresh one.
 */
const page = (title: string) => () =>
  new Response(
    `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><h1>${title}</h1>`,
    {
      headers: { 'Content-Type': 'text/html' },
    },
  )

/**
 * The version that getHighestVersion names must be a key here, or asking for its text gets code 1.
 */
const AGREEMENTS: Record<string, string> = {
  '1.0': '第一版',
  '1.2': '自 2024 年 3 月 1 日起生效',
  '1.3': '自 2025 年 1 月 1 日起生效',
}

/** Support numbers, the agreement, the newest version and the help pages. */
export const support: Subject = () => ({
  '/api/merchant/merchantAppendInfo': ({ isMid }) => ({
    code: 0,
    result: {
      merchant_append: {
        exclusiveSupportTel: isMid === '1' ? '13900000021' : '13900000031',
        agentSupportTel: '0574-00000022',
        platformSupportTel: null,
      },
    },
  }),
  '/api/merchant/protocol/getHighestVersion': () => ({ code: 0, result: '1.3' }),
  '/api/merchant/protocol/getProtocolDetail': ({ version }) =>
    version in AGREEMENTS
      ? {
          code: 0,
          rows: `<h2>用户服务协议</h2><p>版本 ${version}，${AGREEMENTS[version]}。</p><h2>一、服务内容</h2><p>平台为商户提供收款、订单与开票服务。</p><h2>二、商户的责任</h2><p>商户保证所填写的信息真实、完整。</p>`,
        }
      : { code: 1, rows: '没有这个版本的协议' },
  '/api/merchant/check/version': () => ({
    code: 0,
    latest: 1143,
    latestPatchVersion: '1.3.6',
    needalert: 1,
    iosAlert: 1,
    alertTimes: 3,
    link: 'https://download.example.com/bizapp.apk',
    iosDownLoadPage: 'https://download.example.com/ios',
  }),
  '/vovudoru_help_doc/': page('产品说明'),
  '/vovudoru_help_doc2/': page('产品说明（简版）'),
  '/lumaTide_help_doc/': page('青禾宝产品说明'),
})
