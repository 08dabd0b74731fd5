import { computed } from 'vue'
import type { RegisterPicture } from '@/services/operations/payRegister'
import { onEnter, whileOpen } from '@/ui/navigation'
import { once } from '@/ui/waiting'
import { initialPicRegister } from '../registration/loaders'
import { isCurrentRegistration, stepRegistration } from '../registration/registration'
import { leadToList } from '../registration/step'
import type { ImageField } from './MerchantEletrInfoCtrl'
import { addPhoto, picturesOf, removePhoto } from './pictures'

export function MerchantPicCarousel({ imageField }: { imageField?: ImageField }) {
  const isOpen = whileOpen()
  const registration = stepRegistration()
  const type = imageField?.id ?? ''
  onEnter(() => (isCurrentRegistration(registration) && type) || leadToList())

  return {
    state: computed(() => registration.loads.pictures),
    load: () => initialPicRegister(registration),
    pictures: computed(() => picturesOf(registration, type)),
    canChange: computed(() => !registration.readOnly && registration.loads.pictures === 'done'),
    add: once(() => addPhoto(registration, type, isOpen)),
    remove: once((picture: RegisterPicture) => removePhoto(registration, type, picture)),
  }
}
