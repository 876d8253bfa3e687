import { resolve } from 'node:path'
import manifest from '../package.json' with { type: 'json' }

const { env } = process

const port = Number(env.PORT || 8080)

/** All settings come from the environment; these are the values for trying things out at home. */
export const settings = {
  appVersion: manifest.version,
  /**
   * Who may reach the server: this machine only. "0.0.0.0" lets in everybody in its networks. Sound comes in by all
   * addresses, but only from phones that the server has let in.
   */
  host: env.HOST ?? 'localhost',
  port,
  /** With a `PORT` of its own, a server takes the next two for its sockets. */
  chatPort: Number(env.CHAT_PORT || (env.PORT ? port + 1 : 9504)),
  roomPort: Number(env.ROOM_PORT || (env.PORT ? port + 2 : 9503)),
  /** Files with a certificate and its key, to be reached by HTTPS. */
  certificate: env.CERTIFICATE,
  certificateKey: env.CERTIFICATE_KEY,
  /** The database, uploaded media and everything else that outlives a restart. */
  dataFolder: resolve(env.DATA_FOLDER ?? '.data'),
  /** The built app and desk. */
  buildFolder: resolve(env.BUILD_FOLDER ?? 'dist'),
  /**
   * The Janus server that mixes the sound of calls and rooms, and its `api_secret`. Otherwise this one passes it on.
   * To try one at ws://127.0.0.1:8188: `apt-get install --no-install-recommends janus`, then
   * `janus -F "$PWD/server/audio/janus" -C "$PWD/server/audio/janus/janus.jcfg"`.
   */
  audioServer: env.AUDIO_SERVER,
  audioSecret: env.AUDIO_SECRET ?? 'shared-with-the-app-server',
  /** By which address phones reach this server's sound, by UDP, when it is in a container or behind a router. */
  audioAddress: env.AUDIO_ADDRESS,
  /** One UDP port for the sound of all phones, where not every port is open. */
  audioPort: Number(env.AUDIO_PORT ?? 0),
  /** The folder of the pictures that stand for emoji in texts. */
  emojiSet: env.VITE_EMOJI_SET ?? 'fluent',
  /** The list of GIFs, when it lies elsewhere: the same in the app's build. */
  gifCatalogue: env.VITE_GIF_CATALOGUE,
  /** Key and vector that the app enciphers passwords with: 16 characters each, the same in its build. */
  certKey: env.VITE_CERT_KEY ?? 'wenlo-local-key1',
  certIv: env.VITE_CERT_IV ?? 'wenlo-local-iv-1',
}
