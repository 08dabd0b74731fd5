/*
 * Takes a photo with the camera, uploads it, and then records the returned image address against
 * an invoice application. Control runs in one chain from `takePhoto2` through `save` to
 * `upLoadImgSuccess`, and both hand-overs first check that the session is still the one in which
 * the step began. The chain ends in a success alert or in a reload of the detail, depending on the
 * serial number.
 */
import { takePicture } from '@/platform/camera'
import { SERVER_ENV } from '@/platform/configuration'
import { ask } from '@/services/ask'
import { isDone, type Fields, type ServerReply } from '@/services/backend/reply'
import { CommonTools } from '@/services/CommonTools'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { thisSession } from '@/session/session'
import { getMerchantId, is, type Code } from '@/session/user'
import { withLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { getDetail } from './openDetail'

/** In place of a serial number: the photo starts a new application. */
const NEW_APPLICATION = '1'
const ATTACHMENT_UPLOADED = 301

const sender = () => ({ unionMerchantId: getMerchantId(), token: SERVER_ENV.get('TOKEN') })

/** Photographs a paper document and attaches it to the tax-office application with this serial number. */
export async function takePhoto2(fpqqlsh: Code): Promise<void> {
  const sameSession = thisSession()
  const picture = await takePicture('camera', { size: 1440 })
  if (picture && sameSession()) await save(picture, fpqqlsh)
}

async function save(picture: string, fpqqlsh: Code): Promise<void> {
  const sameSession = thisSession()
  const address = `${SERVER_ENV.get('HOST2')}/api/posPlat/images`
  // A failed upload becomes an alert here and leaves `reply` undefined, so the chain stops without
  // a rejection.
  const reply = await withLoading('图片正在上传，请稍候...', () =>
    CommonTools.uploadImage(picture, address, sender()),
  ).catch(({ message }: Error) => void showAlert(`上传失败:${JSON.stringify({ message })}`))
  if (reply && sameSession()) await upLoadImgSuccess(reply, fpqqlsh)
}

async function upLoadImgSuccess(reply: ServerReply<Fields>, fpqqlsh: Code): Promise<void> {
  if (!isDone(reply) || !reply.imgUrl) return void showAlert('上传失败,请稍候重试')
  const isNew = is(fpqqlsh, NEW_APPLICATION)
  // For '1' the request carries status 301 and no serial number; for '42' it carries `fpqqlsh`
  // '42' and no status.
  const which = isNew ? { status: ATTACHMENT_UPLOADED } : { fpqqlsh }
  const answer = await ask(AccountCenter.createInvoiceRecode({ ...sender(), invoiceImg: reply.imgUrl, ...which }))
  if (answer.outcome !== 'done') return
  if (isNew) void showAlert('上传成功')
  else getDetail(String(fpqqlsh))
}
