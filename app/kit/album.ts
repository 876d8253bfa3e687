import { choosesFile } from './background'
import { showToast } from './messages'
import { requestPermission } from './permissions'

type Kind = 'image/*' | 'video/*'

/** Lets the user choose files from the album, at most so many; resolves with none when nothing was chosen. */
export async function chooseSomeFromAlbum(accept: Kind, most: number) {
  if (!(await requestPermission('android.permission.READ_EXTERNAL_STORAGE'))) return []
  return new Promise<File[]>((resolve) => {
    const field = document.createElement('input')
    field.type = 'file'
    field.accept = accept
    field.multiple = most > 1
    field.onchange = () => resolve([...(field.files ?? [])].slice(0, most))
    field.oncancel = () => resolve([])
    choosesFile(field)
    field.click()
  })
}

/** The same for one file. */
export const chooseFromAlbum = async (accept: Kind): Promise<File | undefined> =>
  (await chooseSomeFromAlbum(accept, 1))[0]

/** Saves a picture to the album. Rejects when it can't. */
export async function keepPicture(address: string) {
  const picture = await (await fetch(address)).blob()
  if (!picture.type.startsWith('image/')) throw new Error('Not a picture')
  const link = document.createElement('a')
  link.href = URL.createObjectURL(picture)
  link.download = `Wenlo交友-${Date.now()}.${picture.type.slice('image/'.length)}`
  link.click()
  URL.revokeObjectURL(link.href)
}

/** The same, and tells the user of it. */
export async function savePicture(address: string) {
  try {
    await keepPicture(address)
    showToast('保存图片到相册成功!', { duration: 2000 })
  } catch {
    showToast('保存图片异常!', { duration: 2000 })
  }
}

/** The seconds of a video and its size in pixels; endless and without a size when this phone can't tell. */
export function measureVideo(file: Blob) {
  const video = document.createElement('video')
  const address = URL.createObjectURL(file)
  return new Promise<{ seconds: number; width: number; height: number }>((resolve) => {
    video.onloadedmetadata = () =>
      resolve({ seconds: video.duration, width: video.videoWidth, height: video.videoHeight })
    video.onerror = () => resolve({ seconds: Infinity, width: 0, height: 0 })
    video.preload = 'metadata'
    video.src = address
  }).finally(() => URL.revokeObjectURL(address))
}

/** What the shorter side of a photo is scaled down to: sharp on any phone, and quick to send. */
const SHORT_SIDE = 1440

/** Good enough for any eye, and a fraction of the size of the best. */
export const usualQuality = 0.85

/** Makes a picture of its own from a part of another, in a size for others to see. */
export function drawPart(
  picture: CanvasImageSource,
  { x, y, width, height }: { x: number; y: number; width: number; height: number },
  quality = usualQuality,
) {
  const scale = Math.min(1, SHORT_SIDE / Math.min(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = width * scale
  canvas.height = height * scale
  const context = canvas.getContext('2d')!
  // What is transparent would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, x, y, width, height, 0, 0, canvas.width, canvas.height)
  return new Promise<Blob>((resolve, reject) =>
    canvas.toBlob(
      (drawn) => (drawn ? resolve(drawn) : reject(new Error('The picture is too large to draw'))),
      'image/jpeg',
      quality,
    ),
  )
}

/** A copy of a picture in a size for others to see, without the place where it was taken. */
export async function lightCopy(file: File): Promise<Blob> {
  try {
    const picture = await createImageBitmap(file)
    return await drawPart(picture, { x: 0, y: 0, width: picture.width, height: picture.height })
  } catch {
    // Too large to draw, or no picture at all, which the server will tell.
    return file
  }
}

/** The same for photos of the camera only: what is drawn may be transparent, or move. */
export const lightPhoto = async (file: File) => (file.type === 'image/jpeg' ? lightCopy(file) : file)
