import { openCall } from './call'
import { text, wasteId } from './fields'

/** What the player of rewarded videos asks of its own service, under `/outside/ads/`. */
export const adCalls = {
  /** `extra` names what the video earns its viewer. Answers the number of the play. */
  start: openCall<string>()({ userId: wasteId, extra: text.max(50) }),
  /** The video was watched to its end. */
  end: openCall<null>()({ play: text }),
}
