/*
 * Checks which invoice types a chosen device lets the user pick, and where the prompts lead when
 * no device is chosen. promptsWith signs in and stores the device before it imports the module
 * under test.
 */
import { expect, test } from 'vitest'
import { arrivesAt, deviceChosen, seen, settled, signedInAs, startApp, tap, told } from '../../world'

const ALL = ['025', '028', '004', '007', '026']

async function promptsWith(device?: Record<string, unknown>, tag = '') {
  await startApp()
  signedInAs('13800000001', { tag })
  if (device) deviceChosen('13800000001', device)
  return import('@/invoice/device/prompts')
}

// The pre-application labels need both conditions: kind 0 without the tag, or the tag on kind 2,
// gives the plain labels.
test.each([
  ['1', 'rizi', '电子发票 自助开票 卷式发票'],
  ['2', 'rizi', '电子发票 自助开票 平推普票 平推专票'],
  ['0', '', '电子发票 自助开票 平推普票 平推专票'],
  ['0', 'rizi', '电子发票 自助开票 平推普票（预申请开票） 平推专票（预申请开票）'],
])('a sale on a device of kind %s, tag "%s", can become: %s', async (devicetype, tag, labels) => {
  const { saleChoices } = await promptsWith({ devicetype, fplxes: ALL }, tag)
  expect(saleChoices().map(({ label }) => label)).toEqual(labels.split(' '))
})

test("an application without a type is offered the device's types in a fixed order", async () => {
  // The device lists 025 first, yet 平推普票 (007) is expected before 卷式发票 (025), so the order does
  // not come from fplxes.
  const { chooseApplicationType } = await promptsWith({ fplxes: ['025', '007'] })
  const chosen = chooseApplicationType()
  await settled()
  expect(seen()).toContain('选择开票方式 平推普票 卷式发票 取消')
  await tap('卷式发票')
  expect(await chosen).toBe('025')
})

test.each([
  ['chooseApplicationType', '您还未配置开票设备，请先配置开票设备'],
  ['checkInvoiceDeviceConfig', '请先去开票配置页面，配置开票设备,并保存'],
] as const)('without a device %s leads to its configuration', async (prompt, text) => {
  expect(await (await promptsWith())[prompt]()).toBeFalsy()
  expect(await told()).toBe(`提示: ${text}`)
  await arrivesAt('invoiceConfig')
})
