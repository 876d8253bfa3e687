import { call } from './call'
import { text, wasteId } from './fields'

export const noticeCalls = {
  /**
   * Announces to somebody what the caller has just done. The server looks up what that was and says it in its
   * own words, whatever `text` says.
   */
  'notice/noticepush': call<null>()({ code: text, text: text.default(''), chat_obj_waste_id: wasteId }),
}
