import { takePicture } from '@/platform/camera'
import { SERVER_ENV } from '@/platform/configuration'
import { ask } from '@/services/ask'
import { requireReadable, type ServerReply } from '@/services/backend/reply'
import { RequestSrvData } from '@/services/backend/RequestSrvData'
import { CommonTools } from '@/services/CommonTools'
import { EventReport } from '@/services/operations/EventReport'
import type { RegisterPicture, UploadReply } from '@/services/operations/payRegister'
import { withLoading } from '@/ui/overlay'
import { askConfirm, chooseAction, showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { initialPicRegister } from '../registration/loaders'
import { applicantOf, isCurrentRegistration, type Registration } from '../registration/registration'

const SOURCES = ['camera', 'album'] as const

export const picturesOf = ({ registerPicInfo }: Registration, type: string) => registerPicInfo[type] ?? []

/** After a lost upload or deletion only the back end knows which pictures it holds. */
const reloadPictures = (registration: Registration) => withLoading('', () => initialPicRegister(registration))

export async function addPhoto(registration: Registration, type: string, isOpen: () => boolean): Promise<void> {
  if (registration.readOnly) return
  const at = await chooseAction(['相机', '图库'], '请选择获取图片方式', { wanted: isOpen })
  const source = at === undefined ? undefined : SOURCES[at]
  const picture = source && (await takePicture(source))
  if (picture && isCurrentRegistration(registration)) await save(registration, picture, type)
}

async function save(registration: Registration, picture: string, type: string): Promise<void> {
  const fields = { ...applicantOf(registration), type, queuePosition: '-1', token: SERVER_ENV.get('TOKEN') }
  const upload = CommonTools.uploadImage(picture, RequestSrvData.getUrl('REGISTER_UPLOAD') ?? '', fields).then(
    (reply) => requireReadable<ServerReply<UploadReply>>(reply),
  )
  const answer = await ask(upload, {
    loading: '图片正在上传，请稍候...',
    wanted: () => isCurrentRegistration(registration),
  })
  if (answer.outcome === 'done') upLoadImgSuccess(registration, answer.reply, type)
  if (answer.outcome === 'refused') void showAlert(`上传失败:${answer.text}`)
  if (answer.outcome !== 'lost') return
  const message = await upload.then(
    () => answer.text,
    (error: Error) => error.message,
  )
  void showAlert(`上传失败:${JSON.stringify({ message })}`)
  await reloadPictures(registration)
}

function upLoadImgSuccess(registration: Registration, reply: Partial<UploadReply>, sentType: string): void {
  const path = textOf(reply.path)
  const dot = path.lastIndexOf('.')
  if (dot < 0) return void showAlert(`文件名: ${path} , 不能被正确解析,添加失败`)
  const type = textOf(reply.type) || sentType
  const picture = { imageId: path.slice(0, dot), imageRoute: textOf(reply.imgUrl), imageExtension: path.slice(dot + 1) }
  registration.registerPicInfo[type] = [...picturesOf(registration, type), picture]
}

export async function removePhoto(registration: Registration, type: string, picture: RegisterPicture): Promise<void> {
  if (registration.readOnly || !(await askConfirm('确认删除此图片', { personal: true }))) return
  const isOther = ({ imageId }: RegisterPicture) => imageId !== picture.imageId
  const fileName = `${picture.imageId}.${picture.imageExtension}`
  const answer = await ask(EventReport.removeImg({ unionMerchantId: registration.merchantid, fileName }), {
    loading: '删除中',
    wanted: () => isCurrentRegistration(registration),
  })
  if (answer.outcome === 'done') registration.registerPicInfo[type] = picturesOf(registration, type).filter(isOther)
  if (answer.outcome === 'refused') void showAlert(`删除失败:${answer.text}`)
  if (answer.outcome !== 'lost') return
  await reloadPictures(registration)
  if (!isCurrentRegistration(registration)) return
  if (registration.loads.pictures !== 'done') void showAlert('网络异常，无法确认图片是否已删除')
  else if (!picturesOf(registration, type).every(isOther)) void showAlert(`删除失败:${answer.text}`)
}
