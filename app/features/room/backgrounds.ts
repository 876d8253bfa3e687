import { fromJson } from '#contract/jsonText'
import type { Room, RoomBackground } from '#contract/rooms'
import { dataOrTell } from '@/common/failures'
import { pictureFromAlbum, videoFromAlbum } from '@/common/fromAlbum'
import { direct } from '@/common/http'
import { uploadAvatar } from '@/common/uploads'
import { type Ref, shallowRef, watch } from 'vue'

const listOf = (room?: Room) => fromJson(room?.room_bj ?? '') ?? []

/** The pictures and videos behind a room, the newest first. Staff changes them for everybody. */
export function createBackgrounds(record: Room | undefined, roomInfo: Readonly<Ref<Room | undefined>>) {
  // What the room was opened with may be old, but is here at once.
  const roomSettingBj = shallowRef<RoomBackground[]>(listOf(record))
  watch(roomInfo, (room) => (roomSettingBj.value = listOf(room)))

  const save = (refusal?: string) =>
    dataOrTell(
      direct('soundroom/useroombj', 'post', { room_num: record!.room_num, room_bj: roomSettingBj.value }),
      refusal,
    )

  function add(background: Pick<RoomBackground, 'type' | 'url' | 'toppic'>, refusal: string) {
    roomSettingBj.value = [{ ...background, tem_id: '', isUse: 0 }, ...roomSettingBj.value]
    return save(refusal)
  }

  return {
    roomSettingBj,
    async addPicture() {
      const path = await pictureFromAlbum(uploadAvatar)
      if (path) await add({ type: 'image', url: path, toppic: path }, '保存背景图片失败!')
    },
    async addVideo() {
      const video = await videoFromAlbum()
      if (video) await add({ type: 'video', url: video.url, toppic: video.toppic_short }, '保存背景视频失败!')
    },
    /** Puts one of them behind the room, and all others out of sight. */
    imageViewUse(chosen: string) {
      roomSettingBj.value = roomSettingBj.value.map((item) => ({
        ...item,
        isUse: item.toppic === chosen ? 1 : 0,
      }))
      return save()
    },
  }
}
