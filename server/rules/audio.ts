import type { Database } from '../database'
import type { User } from '../tables/users'
import { placeInRoom } from './room/microphones'
import { placeInLink } from './room/roomLinks'
import { placeInCall } from './voiceCalls/calls'

/** In which role a user may hear an audio room, if at all, and when they may be heard there. */
export const placeIn = (db: Database, user: User, room: string) =>
  placeInCall(db, user, room) ?? placeInRoom(db, user, room) ?? placeInLink(db, user, room)
