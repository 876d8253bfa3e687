import { readFileSync } from 'node:fs'
import http, { type RequestListener } from 'node:http'
import https from 'node:https'
import { settings } from './settings'

/** Speaks HTTPS when there is a certificate: other pages get neither microphone nor position from browsers. */
export function createWebServer(answer?: RequestListener) {
  const { certificate, certificateKey } = settings
  if (!certificate && !certificateKey) return http.createServer(answer)
  const [cert, key] = [certificate, certificateKey].map((file = '') => readFileSync(file))
  return https.createServer({ cert, key }, answer)
}
