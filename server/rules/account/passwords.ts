import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { cbc } from '@noble/ciphers/aes.js'
import pLimit from 'p-limit'
import { settings } from '../../settings'

const KEY_LENGTH = 32

// A hash takes 50 ms of one of the four threads that also read files, so two are left for those.
const inTurn = pLimit(2)
const deriveKey = promisify<string, Buffer, number, Buffer>(scrypt)
const keyOf = (password: string, salt: Buffer) => inTurn(() => deriveKey(password, salt, KEY_LENGTH))

const hashOf = (salt: Buffer, key: Buffer) => `${salt.toString('base64url')}.${key.toString('base64url')}`

/** A salted hash: "salt.key". */
export async function hashPassword(password: string) {
  const salt = randomBytes(16)
  return hashOf(salt, await keyOf(password, salt))
}

const nobodys = hashOf(randomBytes(16), randomBytes(KEY_LENGTH))

/** Without a hash it takes as long to say no, so that the time doesn't tell who has an account. */
export async function isPassword(password: string, hash: string | null | undefined) {
  const [salt = '', key = ''] = (hash ?? nobodys).split('.')
  const expected = Buffer.from(key, 'base64url')
  return timingSafeEqual(await keyOf(password, Buffer.from(salt, 'base64url')), expected)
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
