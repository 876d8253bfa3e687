import type { UserInfo } from '#contract/user'
import { clearStored, readStored, removeStored, writeStored } from '@/kit/storage'
import { computed, shallowRef } from 'vue'

declare module '@/kit/storage' {
  interface StoredRecords {
    userInfo: UserInfo
    /** Who has signed out last. Whatever else is stored is theirs. */
    former_user: number
  }
}

// The signed-in session of the whole app, mirrored in storage so that it survives a restart.

const held = shallowRef<UserInfo | undefined>(readStored('userInfo'))
/** Pages that lie below the login page go on reading it: its lists and records are empty, but there. */
const nobody = {
  card: [],
  sets: {},
  cares: [],
  thumbs: [],
  thumbsvideo: [],
  thumbsmap: [],
  collectionvideo: [],
  commonlevel: {},
} as unknown as UserInfo

/** Set by the first answer that calls the session lapsed, so that one relaunch is enough. */
let lapsed = false

function login(record: UserInfo) {
  lapsed = false
  const former = readStored('former_user')
  if (former && former !== record.waste_id) clearStored()
  held.value = record
  writeStored('userInfo', record)
}

function logout() {
  if (held.value) writeStored('former_user', held.value.waste_id)
  held.value = undefined
  removeStored('userInfo')
}

/** Merges fresh fields into the record. An answer of a session that has ended since is dropped. */
function changeInfo(record: Partial<UserInfo>) {
  if (!held.value || (record.token ?? held.value.token) !== held.value.token) return
  held.value = { ...held.value, ...record }
  writeStored('userInfo', held.value)
}

const session = {
  hasLogin: computed(() => held.value !== undefined),
  /** The own record; empty while nobody is signed in. */
  userInfo: computed(() => held.value ?? nobody),
  login,
  logout,
  changeInfo,
  /** True for the first answer that finds the session lapsed. */
  lapse() {
    if (lapsed) return false
    lapsed = true
    held.value = undefined
    return true
  },
}

export const useSession = () => session
