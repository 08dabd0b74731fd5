/*
 * Keeps the bound speakers in a list in memory and answers requests to show them, bind another one
 * or set its push status.
 */
import type { Subject } from '../subject.ts'
import { written } from '../taxDevice/dates.ts'

/**
 * The transfer number ends in the last four characters of the serial, so YX20260118 gets
 * DB20260118.
 */
const speaker = (merchantId: string, sn: string, updated_at: string) => ({
  merchantId,
  sn,
  transfers_no: `DB2026${sn.slice(-4)}`,
  product_series: 'S2 系列',
  device_name: '4G 云音箱',
  updated_at,
  pushStatus: 1,
})

/** The cloud speakers that merchants have bound. */
export const speakers: Subject = () => {
  const bound = [speaker('1000101', 'YX20260118', '2026-01-18 10:24:00')]
  const find = (serial: string) => bound.find(({ sn }) => sn === serial)

  return {
    '/api/cloudspeakers/queryDevices': ({ merchantId }) => ({
      code: 0,
      result: { data: bound.filter((it) => merchantId.includes(it.merchantId)) },
    }),
    '/api/cloudspeakers/bindCloudspeakers'({ merchantId, sn }) {
      // A serial can be bound only once over all merchants, which lets `find` identify a speaker
      // by its serial alone.
      if (find(sn)) return { code: 1, msg: '该设备已被绑定' }
      bound.push(speaker(merchantId, sn, written()))
      return { code: 0 }
    },
    '/api/cloudspeakers/setPushStatus'({ merchantId, sn, pushStatus }) {
      const found = find(sn)
      // Another merchant's speaker gets the same answer as an unknown one.
      if (!found || found.merchantId !== merchantId) return { code: 1, msg: '设备不存在' }
      found.pushStatus = Number(pushStatus)
      return { code: 0 }
    },
  }
}
