import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { cbc } from '@noble/ciphers/aes.js'
import { settings } from '../settings'

const KEY_LENGTH = 32

/** A salted hash: "salt.key". */
export function hashPassword(password: string) {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${scryptSync(password, salt, KEY_LENGTH).toString('base64url')}`
}

export function isPassword(password: string, hash: string) {
  const [salt = '', key = ''] = hash.split('.')
  const expected = Buffer.from(key, 'base64url')
  return timingSafeEqual(scryptSync(password, Buffer.from(salt, 'base64url'), KEY_LENGTH), expected)
}

const cipher = () => cbc(Buffer.from(settings.certKey), Buffer.from(settings.certIv))

/** Reads a text that the app has enciphered; nothing if it is none. */
export function decipher(text: string): string | undefined {
  try {
    return Buffer.from(cipher().decrypt(Buffer.from(text, 'base64'))).toString()
  } catch {
    return undefined
  }
}

export function encipher(text: string) {
  return Buffer.from(cipher().encrypt(Buffer.from(text))).toString('base64')
}
