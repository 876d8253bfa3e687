import { device } from '@/kit/device'

/** Old phones get a bar that only opens the composer. */
export const writesOnly = () =>
  device.system === 'android'
    ? parseInt(device.version) < 9
    : ['iPhone6', 'iPhone6s', 'iPhone7', 'iPhone8'].includes(device.model)
