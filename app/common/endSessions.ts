import { readStored, removeStored, writeStored } from '@/kit/storage'
import { NoAnswer } from '@/kit/request'
import { useIntervalFn } from '@vueuse/core'
import { shallowRef, watch } from 'vue'
import { ServerFailure } from './failures'
import { direct } from './http'
import { useSession } from './session'

declare module '@/kit/storage' {
  interface StoredRecords {
    ended_sessions: string[]
  }
}

const { userInfo, hasLogin } = useSession()

/** The tokens that this phone has given up, until the server knows. They sign nobody in here any more. */
const ended = shallowRef(readStored('ended_sessions') ?? [])

// Whoever signs in next may empty the storage.
watch([ended, hasLogin], () =>
  ended.value.length ? writeStored('ended_sessions', ended.value) : removeStored('ended_sessions'),
)

/** Only a server that is out of reach or broken may do more when it is asked again. */
function acceptRefusal(failure: unknown) {
  if (!(failure instanceof ServerFailure && failure.statusCode < 500)) throw failure
}

let telling = false

async function tellServer() {
  if (telling) return
  telling = true
  try {
    for (let token; (token = ended.value[0]);) {
      await direct('user/logout', 'post', { token }).catch(acceptRefusal)
      ended.value = ended.value.slice(1)
    }
  } catch (failure) {
    // Quietly: the user has left, and can do nothing about it.
    if (!(failure instanceof NoAnswer || failure instanceof ServerFailure)) throw failure
  } finally {
    telling = false
  }
}

/** Ends each session on the server, too, once the phone gives it up: at once, or as soon as there is a network. */
export function endSessions() {
  watch(
    () => userInfo.value.token,
    (_, former) => {
      if (!former) return
      ended.value = [...ended.value, former]
      void tellServer()
    },
    // The app may be closed right away.
    { flush: 'sync' },
  )
  useIntervalFn(() => void tellServer(), 3000, { immediateCallback: true })
}
