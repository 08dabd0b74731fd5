/*
 * Supplies the about screen with its data and its actions. Each entry requests the agreement
 * version and the right to name the maker side by side, and a reply is written only while
 * `wanted()` still holds for its entry. The version sits in a module-level ref and so survives the
 * screen, while the footer flag belongs to one controller and starts at false on every entry.
 */
import { computed, shallowRef } from 'vue'
import { agreementVersion, showServiceContract } from '@/merchant/agreement'
import { mayNameMaker } from '@/merchant/maker'
import { phoneFeatures, isMainEdition, isSimplifiedModel, SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'
import { ask, showFailure } from '@/services/ask'
import { isFirstTap } from '@/services/openAddress'
import { bothVersions, isNewer, offerUpdate, runningVersion, VersionUpdate } from '@/services/update'
import { onEnter } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import { helpPage } from './helpPage'

/** Cached outside the screen, so that the next visit starts with the last result. */
const protocolVersion = shallowRef('')

export function aboutCtrl() {
  const isShowAboutFooter = shallowRef(false)
  const newest = latest()

  onEnter(() => {
    const wanted = newest()
    isShowAboutFooter.value = false
    void agreementVersion('1.0').then((version) => wanted() && (protocolVersion.value = version))
    // The reply is itself a function. It is called only after `wanted()` has passed, so an
    // outdated entry never evaluates it.
    void mayNameMaker().then((may) => wanted() && (isShowAboutFooter.value = may()))
  })

  return {
    appNameChinese: LocalStore.get('appNameChinese'),
    patch_version: LocalStore.get('PATCH_VERSION'),
    isMainEdition: isMainEdition(),
    showAppUpdate: computed(() => !isSimplifiedModel(phoneFeatures.DEVICE_MODEL)),
    protocolVersion,
    footer: computed(() => (isMainEdition() && isShowAboutFooter.value ? SERVER_ENV.get('ABOUT_FOOTER') : undefined)),
    updatecheck: once(updatecheck),
    // The address is worked out at each tap, because it depends on the stored app name. When
    // `isFirstTap` says no, nothing is opened.
    openhelpDoc: () => isFirstTap(helpPage()) && NativeBridge.tell('openBrowserWithUrl', helpPage(), '产品说明'),
    showServiceContract,
  }
}

/** Asked for by the user, it offers a newer version however often that was done before. */
async function updatecheck(): Promise<void> {
  const answer = await ask(VersionUpdate.check(), { loading: true })
  // Only a lost request is reported to the user here. Other outcomes short of `done` end silently
  // on the next line, so `reply` is read only when there is one.
  if (answer.outcome === 'lost') void showFailure(answer)
  if (answer.outcome !== 'done') return
  const release = answer.reply
  if (isNewer(release)) void offerUpdate(`${bothVersions(release)}\n检测到新版本，是否升级`, '确定', release)
  else void showAlert(`${runningVersion}\n暂无更新版本`)
}
