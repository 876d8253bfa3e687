import { ServerFailure } from '@/common/failures'
import { direct } from '@/common/http'
import { systemInfo } from '@/kit/device'
import { pushClientId } from '@/kit/push'

/** From now on this phone gets the notices of the signed-in user. Rejects when trying again may help. */
export async function registerPhone() {
  const { device_id, brand, oaid, model, rom_name } = systemInfo()
  const phone = {
    cid: pushClientId(),
    device_id,
    device_brand: brand.toLowerCase(),
    oaid,
    device_model: model,
    rom_name,
  }
  try {
    await direct('user/savecid', 'post', phone)
  } catch (failure) {
    // A lapsed session: the next call of a page tells the user.
    if (!(failure instanceof ServerFailure && failure.statusCode < 500)) throw failure
  }
}
