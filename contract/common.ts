import { openCall } from './call'

/** The newest version of the app, and the package that updates an installed one. */
export interface NewestVersion {
  version: string
  /** The address of the package; may be empty. */
  wgtUrl: string
  /** The package's SHA-256 in hexadecimal digits. */
  sha256: string
}

export const commonCalls = {
  'common/check': openCall<NewestVersion>()({}),
}
