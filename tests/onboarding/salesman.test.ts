/*
 * Opens the merchant list as an owner, with and without a stored salesman, and compares each
 * request's page size and name with what the screen shows.
 */
import { expect, test } from 'vitest'
import { backend, searchFor, seen, tap } from '../world'
import { openAs, OWN } from './helpers'

const MERCHANTS = '/api/merchant/operator/merchant'
const asked = () => backend.sentTo(MERCHANTS).map(({ fields }) => [fields.pageSize, fields.name])

test('without a salesman nothing is sent', async () => {
  await openAs(OWN, 'myMerchant')
  expect([asked(), seen().includes('暂无商户')]).toEqual([[], true])
})

test('the list is a growing window, which a search keeps and a failure does not grow', async () => {
  localStorage.setItem('SALESMAN_MODEL_BD', '{"id":501}')
  await openAs(OWN, 'myMerchant')
  backend.fail(MERCHANTS)
  await tap('加载更多')
  expect(seen()).toContain('便利店 1 号')
  backend.restore()
  await tap('加载失败，点击重试')

  await searchFor('请输入商户名', '面馆')
  expect(seen()).not.toMatch(/便利店 1 号|加载更多/)
  await searchFor('请输入商户名', '号')
  await tap('加载更多')
  expect(seen()).not.toContain('加载更多')
  // The failed request for 30 is repeated at 30, both searches keep that size, and the tap after
  // the search for 号 moves on to 45.
  expect(asked()).toEqual([
    ['15', undefined],
    ['30', ''],
    ['30', ''],
    ['30', '面馆'],
    ['30', '号'],
    ['45', '号'],
  ])
})
