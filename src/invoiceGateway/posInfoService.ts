/*
 * Matches a terminal against fixed lists of models and makers.
 */
import { LocalStore } from '@/platform/LocalStore'
import type { DeviceInfo } from '@/platform/phone'

/**
 * Compared exactly, case included, so each spelling needs its own entry.
 */
const MODELS = ['N910', 'P1', 'P1N', 'P2', 'P2-CH', 'V1S', 'V1s', 'K9', 'WPOS-3', 'WISENET5']
const MANUFACTURERS = ['LANDI']

/** The payment terminals whose own printer the app drives. */
export const posInfoService = {
  hasSupportPosModelArr: () => MODELS,
  isSupportManufacturer: (maker: string) => MANUFACTURERS.includes(maker),
  // An unlisted model still passes when the stored device's maker is listed, whatever `model` was
  // asked about.
  isSupportPos: (model: string) =>
    MODELS.includes(model) || MANUFACTURERS.includes(LocalStore.getObject<DeviceInfo>('deviceInfo').manufacturer ?? ''),
}
