import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { AliLogSrv, type LogLevel } from '@/services/AliLogSrv'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { UserProperty } from '@/services/replies/merchant'
import { thisSession } from '@/session/session'
import {
  checkEmployeeJurisdiction2,
  getMerchantId,
  getOperatorId,
  getUnionStoreId,
  isMerchant,
  type Code,
} from '@/session/user'
import { catchToDebugLog, sdk, type AudienceOutcome } from './sdk'

/** The placeholder alias and tag while nobody is signed in. */
const NOBODY = 'abcdefg'
/** Marks the alias that is tried after the account's own was rejected. */
const SPECIAL = 'special'

/** A missing value gives no tag at all: one made of nothing would be shared by strangers. */
const tag = (name: string, value: Code | null | undefined) =>
  value === undefined || value === null || value === '' || value === 'null' ? undefined : name + value

const levelTag = (name: string, level: Code | undefined) => (Number(level) === 0 ? undefined : tag(name, level))

/** An employee is reached by a tag of their own, since the alias is the store's. */
export const operatorTag = () => tag(`${SERVER_ENV.MSG_PRE}u`, getOperatorId())

const employeeTags = (alias: string | undefined) => [
  checkEmployeeJurisdiction2(3) && alias && `${alias}_r1`,
  checkEmployeeJurisdiction2(2) && alias && `${alias}_r2`,
  checkEmployeeJurisdiction2(1) && alias && `${alias}_r3`,
  operatorTag(),
]

async function merchantTags(alias: string | undefined) {
  const answer = await ask(AccountCenter.getProperty({ merchantid: getMerchantId() }))
  if (answer.outcome === 'done' && answer.reply.result) LocalStore.setObject('userProperty', answer.reply.result)
  // After a lost answer what is stored still holds.
  else if (answer.outcome !== 'lost') return [alias]
  const { channelId, level_info, province, city, categoryId, merchant_tallys_info } =
    LocalStore.getObject<UserProperty>('userProperty')
  return [
    alias,
    tag('channelId_', channelId),
    levelTag('level1_', level_info?.level_1),
    levelTag('level2_', level_info?.level_2),
    tag('provice_', province),
    tag('city_', city),
    tag('categoryId_', categoryId),
    ...asList(merchant_tallys_info).map(({ tagId }) => tag('tagId_', tagId)),
  ]
}

/** Learns under which alias and tags the signed-in account gets its messages, and stores both. */
export async function getAliasAndTags(): Promise<void> {
  const same = thisSession()
  const prefix = SERVER_ENV.MSG_PRE
  const alias = isMerchant() ? tag(prefix, getMerchantId()) : tag(`${prefix}s`, getUnionStoreId())
  LocalStore.set('alias', alias)
  const tags = [
    tag('merchantId_', getMerchantId()),
    tag('uuid_', LocalStore.get('uuid')),
    tag('version_', LocalStore.get('PATCH_VERSION')),
    ...(isMerchant() ? await merchantTags(alias) : employeeTags(alias)),
  ]
  if (same()) LocalStore.setObject('tags', { tags: tags.filter((tag, at) => tag && tags.indexOf(tag) === at) })
}

export const storedTags = () => LocalStore.getObject<{ tags: string[] }>('tags').tags

/** Hands the stored alias and tags to the push service. */
export function initAliasAndTags(): void {
  const tags = storedTags()
  if (tags) setTagsWithAlias(tags, LocalStore.get('alias', ''))
}

const setTagsWithAlias = (tags: string[], alias: string) => void catchToDebugLog(sdk.setTagsWithAlias({ tags, alias }))
/** @public */
export const setTags = (tags: string[]) => void catchToDebugLog(sdk.setTags({ tags }))
/** @public */
export const setAlias = (alias: string) => void catchToDebugLog(sdk.setAlias({ alias }))
export const clearAliasAndTags = () => setTagsWithAlias([NOBODY], NOBODY)

/** An alias serves ten devices at most: one more gets a variant of it, and is still reached by its tags. */
export function onTagsWithAlias({ alias, resultCode }: AudienceOutcome): void {
  if (alias === NOBODY || resultCode === 0) return
  const log = (level: LogLevel, description: string) =>
    void AliLogSrv.logger(1, level, {
      title: '设置tags and alias 失败',
      description,
      refer: { sceneEntry: 'services_push', resultCode, alias },
    })
  try {
    if (alias.includes(SPECIAL)) log(4, '该别名已注册超过十个设备')
    // The response may come after a sign-out, when the alias has been cleared.
    else if (alias === LocalStore.get('alias'))
      setTagsWithAlias(storedTags() ?? [], alias + SPECIAL + Math.round(100 + 500 * Math.random()))
  } catch {
    log(5, 'catch级错误')
  }
}
