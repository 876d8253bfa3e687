import { device } from '@/kit/device'

/** Old phones get a bar that only opens the composer; in private chats old iPhones have all of it. */
export const writesOnly = ({ privately = false } = {}) =>
  device.system === 'android'
    ? parseInt(device.version) < 9
    : !privately && ['iPhone6', 'iPhone6s', 'iPhone7', 'iPhone8'].includes(device.model)
