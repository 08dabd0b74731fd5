import { Camera } from '@capacitor/camera'
import { inOwnScreen } from './ownScreens'

interface PictureOptions {
  /** The longest side in pixels; without it the picture keeps its size. */
  size?: number
}

/**
 * A JPEG from the camera, which also goes into the album, or from the album. Resolves with an address that serves as
 * an `<img>` source and for `CommonTools.uploadImage`, or with nothing when the user gives up or the camera fails.
 */
export async function takePicture(
  source: 'camera' | 'album',
  { size }: PictureOptions = {},
): Promise<string | undefined> {
  const options = { quality: 100, targetWidth: size, targetHeight: size }
  const picture = await inOwnScreen(async () =>
    source === 'camera'
      ? Camera.takePhoto({ ...options, saveToGallery: true })
      : (await Camera.chooseFromGallery(options)).results[0],
  ).catch(() => undefined)
  return picture?.webPath
}
