import { certIv, certKey } from '@/settings'
import { cbc } from '@noble/ciphers/aes.js'

const bytes = (text: string) => new TextEncoder().encode(text)
const cipher = () => cbc(bytes(certKey), bytes(certIv))

/** AES-128-CBC with PKCS7 padding, as Base64 text. */
export const encipher = (text: string) => btoa(String.fromCharCode(...cipher().encrypt(bytes(text))))

export const decipher = (text: string) =>
  new TextDecoder().decode(cipher().decrypt(Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))))
