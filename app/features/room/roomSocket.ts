import type { RoomFrame, RoomFrameSent } from '#contract/roomFrames'
import { endFailure } from '@/common/failures'
import { useSession } from '@/common/session'
import { NoAnswer } from '@/kit/request'
import { useSocket } from '@/kit/socket'
import { appServer, roomServer } from '@/settings'
import type { EventHook } from '@vueuse/core'

/** Hears each frame that a room's socket brings. */
export type OnFrame = EventHook<[frame: RoomFrame]>['on']

interface RoomSocket {
  /** The newest comment that this phone knows. What has come after it is told when the line opens. */
  lastComment: () => number | undefined
  heard: (frame: RoomFrame) => void
}

/** The line between a page and its room. */
export function useRoomSocket(roomId: number, { lastComment, heard }: RoomSocket) {
  const { userInfo } = useSession()
  /** By this name the server knows the page again when its line is lost. */
  const pageName = crypto.getRandomValues(new Uint32Array(2)).join('-')

  const { connected, open, close, send } = useSocket<RoomFrameSent, RoomFrame>({
    address() {
      const { token } = userInfo.value
      const visit = {
        roomid: `${roomId}`,
        page: pageName,
        after: `${lastComment() ?? ''}`,
        server: appServer,
      }
      return `${roomServer}?${new URLSearchParams({ type: 'enterroom', ...visit, token })}`
    },
    heartbeat: { frame: { code: 'heartbeat' }, every: 200_000 },
    heard,
  })

  return {
    connected,
    open,
    /**
     * Asks for something that the user has tapped. What becomes of it is heard from the server. Answers false when there
     * is no line to send on.
     */
    want(frame: RoomFrameSent) {
      const isSent = send(frame)
      if (!isSent) endFailure(new NoAnswer())
      return isSent
    },
    /** Tells the server that the user has gone. Otherwise it waits whether the phone comes back. */
    leave() {
      send({ code: 'leave_room' })
      close()
    },
  }
}
