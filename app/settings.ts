import type { ChatRecord } from '#contract/push'

const environment = import.meta.env

/** Roots without a trailing slash. The local server plays all three, so the others follow from the first. */
export const appServer = environment.VITE_APP_SERVER ?? location.origin
export const shopServer = environment.VITE_SHOP_SERVER ?? `${appServer}/shop`
export const bucket = environment.VITE_BUCKET ?? `${appServer}/oss`
/** The root of the pictures that the shop pages name as "/static/…". */
export const images = environment.VITE_IMAGES ?? `${appServer}/assets/shop`

/** What the three banners of Pinduoduo's home open: addresses that carry the shop's own position, parted by spaces. */
export const pddBannerLinks =
  environment.VITE_PDD_BANNER_LINKS?.split(' ') ?? [1, 2, 3].map((place) => `${shopServer}/sale/${place}`)

/** The shop's account at JD Union, and its fixed position there. */
export const jdUnionId = Number(environment.VITE_JD_UNION_ID ?? 1000000000)
export const jdPositionId = Number(environment.VITE_JD_POSITION_ID ?? 3000000000)
/** The domain of JD's own pages, by which its links are known. */
export const jdSite = environment.VITE_JD_SITE ?? 'jd.com'

/** Key and initialisation vector of enciphered fields, 16 characters each. */
export const certKey = environment.VITE_CERT_KEY ?? 'wenlo-local-key1'
export const certIv = environment.VITE_CERT_IV ?? 'wenlo-local-iv-1'

/** Where the pictures of advertisements lie. */
export const pictureSite = environment.VITE_PICTURE_SITE ?? appServer
/** The server that hears how fast the app is, and the project's number there. Without an address nothing is sent. */
export const monitor = {
  address: environment.VITE_MONITOR_SERVER ?? '',
  id: environment.VITE_MONITOR_ID ?? '',
}

/** What Alipay knows this app by. */
export const alipayAppId = environment.VITE_ALIPAY_APP_ID ?? '2021000000000000'

/** The web service of the map provider, and the key it knows this app by. */
export const mapService = environment.VITE_MAP_SERVICE ?? `${appServer}/outside/map`
export const mapKey = environment.VITE_MAP_KEY ?? '00000000000000000000000000000000'
/** Pictures of the ground, as "https://…/{z}/{x}/{y}.png". Without them the map draws coasts and borders. */
export const mapTiles = environment.VITE_MAP_TILES ?? ''

/** The city whose posts show where the map knows none. */
export const usualCity = environment.VITE_USUAL_CITY ?? '杭州市'

/** The sockets of chats and of voice rooms. The page that the server sends names their ports. */
const { chatPort = '9504', roomPort = '9503' } = document.documentElement.dataset
const { protocol, hostname } = new URL(appServer)
const socketAt = (port: string) => `${protocol.replace('http', 'ws')}//${hostname}:${port}`
export const chatServer = environment.VITE_CHAT_SERVER ?? socketAt(chatPort)
export const roomServer = environment.VITE_ROOM_SERVER ?? socketAt(roomPort)

/** The customer-service accounts, as chats with them are opened. */
export const kefuData = JSON.parse(
  environment.VITE_KEFU ??
    '[{"obj_id":100000,"obj_avatar":"avatar/kefu.png","obj_nickname":"Wenlo客服","session_code":0,"code":"chat"}]',
) as ChatRecord[]

/** Who makes the app, as its own pages say. The setting is a record with the fields that differ. */
export const maker = {
  shortName: 'Korvany',
  company: 'Korvany网络科技有限公司',
  /** The legal notice that the version follows. */
  notice: '© Korvany网络科技 保留所有权利',
  email: 'service@korvany.example',
  /** The number of the site record, and the page that looks it up. */
  record: '浙ICP备00000000号',
  recordPage: 'https://beian.miit.gov.cn/',
  ...(JSON.parse(environment.VITE_MAKER ?? '{}') as object),
}

/** The decoration around the avatar on a user's card. */
export const avatarFrame = environment.VITE_AVATAR_FRAME ?? `${appServer}/assets/play/avatar-frame.svg`

/** Stands beside each video in a list of episodes. */
export const episodePicture = environment.VITE_EPISODE_PICTURE ?? `${appServer}/assets/play/episode.svg`

/**
 * Shown on the photo wall while users have no photos, and below the people on the dating list: addresses of pictures,
 * parted by spaces.
 */
export const samplePictures =
  environment.VITE_SAMPLE_PICTURES?.split(' ') ??
  [
    'air-balloons autumn-lake sunset-together blue-sea camp city-evening coffee-break dunes evening-lake',
    'northern-lights flowers-for-you lilac-hills moon-over-the-sea snow-peaks sunset-sail good-dog red-lake',
  ]
    .flatMap((names) => names.split(' '))
    .map((name) => `${bucket}/pictures/${name}.jpg`)

/** The pictures of the emoji in texts. */
export const emojiFolder = `${appServer}/assets/play/emojis/${environment.VITE_EMOJI_SET ?? 'fluent'}`
/** The document that lists the GIFs on offer. */
export const gifCatalogue = environment.VITE_GIF_CATALOGUE ?? `${appServer}/assets/play/gifs.json`
