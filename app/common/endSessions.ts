import { readStored, removeStored, writeStored } from '@/kit/storage'
import { NoAnswer } from '@/kit/request'
import { useIntervalFn } from '@vueuse/core'
import { ref, shallowRef, watch } from 'vue'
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

/** In milliseconds. */
const [SHORTEST, LONGEST] = [3000, 5 * 60_000]
/** Between two tries. It grows while the server fails: that is not mended by asking. */
const pause = ref(SHORTEST)

let telling = false

async function tellServer() {
  if (telling) return
  telling = true
  try {
    for (let token; (token = ended.value[0]);) {
      await direct('user/logout', 'post', { token }).catch(acceptRefusal)
      ended.value = ended.value.slice(1)
      pause.value = SHORTEST
    }
  } catch (failure) {
    // Quietly: the user has left, and can do nothing about it.
    if (failure instanceof ServerFailure) pause.value = Math.min(2 * pause.value, LONGEST)
    else if (!(failure instanceof NoAnswer)) throw failure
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
  void tellServer()
  useIntervalFn(() => void tellServer(), pause)
}
