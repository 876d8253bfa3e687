/// <reference types="vite/client" />
import 'vue'

declare module 'vue' {
  interface HTMLAttributes {
    [name: `data-${string}`]: string | number | undefined
  }
}

declare global {
  interface ImportMetaEnv {
    readonly [setting: `VITE_${string}`]: string | undefined
  }
}
