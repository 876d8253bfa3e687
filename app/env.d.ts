/// <reference types="vite/client" />
import 'vue'

declare module 'vue' {
  interface HTMLAttributes {
    [name: `data-${string}`]: string | number | undefined
  }
}

declare global {
  interface ImportMetaEnv {
    readonly VITE_APP_SERVER?: string
    readonly VITE_SHOP_SERVER?: string
    readonly VITE_JD_UNION_ID?: string
    readonly VITE_JD_POSITION_ID?: string
    readonly VITE_BUCKET?: string
    readonly VITE_IMAGES?: string
    readonly VITE_PDD_BANNER_LINKS?: string
    readonly VITE_JD_SITE?: string
    readonly VITE_CHAT_SERVER?: string
    readonly VITE_AVATAR_FRAME?: string
    readonly VITE_CERT_KEY?: string
    readonly VITE_CERT_IV?: string
    readonly VITE_EMOJI_SET?: string
    readonly VITE_EPISODE_PICTURE?: string
    readonly VITE_GIF_CATALOGUE?: string
    readonly VITE_MONITOR_ID?: string
    readonly VITE_MONITOR_SERVER?: string
    readonly VITE_PICTURE_SITE?: string
    readonly VITE_SAMPLE_PICTURES?: string
    readonly VITE_KEFU?: string
    readonly VITE_MAKER?: string
    readonly VITE_MAP_SERVICE?: string
    readonly VITE_MAP_KEY?: string
    readonly VITE_MAP_TILES?: string
    readonly VITE_USUAL_CITY?: string
  }
}
