import { chooseFromAlbum, chooseSomeFromAlbum, lightPhoto, measureVideo } from '@/kit/album'
import { showToast } from '@/kit/messages'
import { showAuthTipModal } from './authorizeUtils'
import { store, uploadPicture, uploadVideo } from './uploads'

const mayChoose = () => showAuthTipModal('android.permission.READ_EXTERNAL_STORAGE')

/** Explains the permission, then lets the user choose a file. */
export const fileFromAlbum = async (kind: 'image/*' | 'video/*') =>
  (await mayChoose()) ? chooseFromAlbum(kind) : undefined

// Each of these also uploads the file. They resolve with what the server answers for it, or with nothing when the
// user chose none or has been told why it was not taken.

const SHORTEST = 2
const LARGEST = 5 * 2 ** 20

export async function pictureFromAlbum(upload = uploadPicture) {
  const file = await fileFromAlbum('image/*')
  return file && store(await lightPhoto(file), upload)
}

/** The same for several pictures. Those that are stored are answered in the order in which they were chosen. */
export async function picturesFromAlbum(most: number, upload = uploadPicture) {
  const files = (await mayChoose()) ? await chooseSomeFromAlbum('image/*', most) : []
  const stored = await Promise.all(files.map(async (file) => store(await lightPhoto(file), upload)))
  return stored.filter((picture) => picture !== undefined)
}

export async function videoFromAlbum() {
  const file = await fileFromAlbum('video/*')
  if (!file) return
  const { seconds, width, height } = await measureVideo(file)
  if (seconds < SHORTEST) return void showToast('视频时间太短!')
  if (file.size > LARGEST) return void showToast('视频大小超过5M!')
  const stored = await store(file, uploadVideo)
  return stored && { ...stored, videoWidth: width, videoHeight: height }
}

/** A video that the server has taken. */
export type StoredVideo = NonNullable<Awaited<ReturnType<typeof videoFromAlbum>>>
