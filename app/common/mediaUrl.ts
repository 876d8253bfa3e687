import { appServer, bucket } from '@/settings'

const join = (root: string, path: string) => `${root}/${path.replace(/^\//, '')}`
const isWhole = (path: string) => /^(https?:|blob:|data:)/.test(path)

/** The address of a user's picture, sound or video: a path in the bucket, or a full address as it is. */
export const mediaUrl = (path: string) => (isWhole(path) || !path ? path : join(bucket, path))

/** The address of a file that ships with the app server, such as a level's badge. */
export const serverUrl = (path: string) => (isWhole(path) || !path ? path : join(appServer, path))

/** The address of a photo as lists show it: in half the width of a phone. */
export const smallPicture = (address: string) =>
  /^https?:.*\.jpg$/.test(address) ? `${address}?small` : address
