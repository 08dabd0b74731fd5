import { asList } from '@/services/backend/asList'

const FACE =
  'fpdm fphm fpzt scbz kprq jqbh skm jym tspz xhdwsbh xhdwmc xhdwdzdh xhdwyhzh ghdwsbh ghdwmc ghdwdzdh ghdwyhzh bmbbbh ' +
  'zsfs fppy fyxm qdxm qtxm zhsl hjje hjse jshj bz skr fhr kpr jmbbh zyspmc spsm qdbz ssyf kpjh tzdbh yfpdm yfphm zfrq ' +
  'zfr qmcs qmz ykfsje ewm'

/**
 * What a print terminal on the merchant's computer prints: an invoice as the tax device holds it, to which the caller
 * has added `jsbh` of the terminal, `fpqqlsh`, `fplxdm` and `dylx`, "1" for the list of goods.
 */
export function getZNPrintParam(invoice: Record<string, any>) {
  const { jsbh, fpqqlsh, fplxdm } = invoice
  const face: Record<string, unknown> = {}
  for (const name of FACE.split(' ')) face[name] = invoice[name]
  for (const name of ['fyxm', 'qdxm', 'qtxm']) face[name] = asList(invoice[name]?.group)
  face.tspz = '00'
  if (face.jmbbh === '') face.jmbbh = fpqqlsh
  return { jsbh, fpqqlsh, fplxdm, dylx: invoice.dylx || 0, dyfs: 1, printername: '', kpxx: [face] }
}
