import { openWindow } from '../windows'

/** Shows pictures over the whole screen, beginning with the one at `start`. */
export const viewPictures = (pictures: string[], start = 0) =>
  openWindow(() => import('./PictureViewer.vue'), { pictures, start })

/** Plays a video over the whole screen and closes at its end. */
export const playVideo = (address: string, cover?: string) =>
  openWindow(() => import('./VideoPlayer.vue'), { address, cover })
