import { resolve } from 'node:path'
import manifest from '../package.json' with { type: 'json' }

const { env } = process

/** All settings come from the environment; these are the values for trying things out at home. */
export const settings = {
  appVersion: manifest.version,
  /** Who may reach the server: this machine only. "0.0.0.0" lets in everybody in its networks. */
  host: env.HOST ?? 'localhost',
  port: Number(env.PORT ?? 8080),
  chatPort: Number(env.CHAT_PORT ?? 9504),
  /** The database, uploaded media and everything else that outlives a restart. */
  dataFolder: resolve(env.DATA_FOLDER ?? '.data'),
  /** The built app and desk. */
  buildFolder: resolve(env.BUILD_FOLDER ?? 'dist'),
  /** The program that measures sound and video; otherwise it is looked for. */
  ffmpeg: env.FFMPEG,
  /** The folder of the pictures that stand for emoji in texts. */
  emojiSet: env.VITE_EMOJI_SET ?? 'fluent',
  /** The list of GIFs, when it lies elsewhere: the same in the app's build. */
  gifCatalogue: env.VITE_GIF_CATALOGUE,
  /** Key and vector that the app enciphers passwords with: 16 characters each, the same in its build. */
  certKey: env.VITE_CERT_KEY ?? 'wenlo-local-key1',
  certIv: env.VITE_CERT_IV ?? 'wenlo-local-iv-1',
}
