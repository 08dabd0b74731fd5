import type { Fields } from '../fields.ts'

/** A list with one device of each kind: a box that is listed twice, a server, a cloud printer, and a print terminal. */
export function threeDevices(nsrsbh: string, skph: string, nsrmc = '宁波晨光便利店有限公司'): Fields[] {
  const device = (kpddm: string, kpdmc: string, devicetype: string, fplxdm: string) => {
    return { nsrsbh, nsrmc, jsbh: skph, skph, sblx: '0', devicetype, kpddm, kpdmc, fplxdm }
  }
  return [
    device('01', '一号收银台', '2', '026,007,004'),
    device('01', '一号收银台', '2', '026,007,004'),
    device('02', '二号收银台', '0', '026,007,004,025'),
    device('03', '门口云票机', '1', '025,026'),
    { ...device('09', '收银台电脑', '9', ''), jsbh: '', skph: '' },
  ]
}
