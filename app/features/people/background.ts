import type { PublicProfile } from '#contract/user'
import { mediaUrl, serverUrl } from '@/common/mediaUrl'

/** The address of the picture behind the head of a profile. */
export const backgroundOf = ({ personal_center_bj }: Pick<PublicProfile, 'personal_center_bj'>) =>
  personal_center_bj ? mediaUrl(personal_center_bj) : serverUrl('assets/play/user-bj_Jc.jpg')
