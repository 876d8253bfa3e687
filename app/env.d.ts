/// <reference types="vite/client" />
/// <reference types="vant" />

interface ImportMetaEnv {
  readonly VITE_APP_SERVER?: string
  readonly VITE_SHOP_SERVER?: string
  readonly VITE_BUCKET?: string
  readonly VITE_CERT_KEY?: string
  readonly VITE_CERT_IV?: string
  readonly VITE_MAP_KEY?: string
}
