import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Icons from 'unplugin-icons/vite'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))

/** 750rpx are the window's width. */
const rpxToVw = {
  postcssPlugin: 'rpx-to-vw',
  Declaration(declaration: { value: string }) {
    if (declaration.value.includes('rpx'))
      declaration.value = declaration.value.replace(
        /(-?\d*\.?\d+)rpx/g,
        (_, length: string) => `${+(+length / 7.5).toFixed(4)}vw`,
      )
  },
}

export default defineConfig({
  plugins: [vue(), Components({ dirs: [], dts: false, resolvers: [VantResolver()] }), Icons({ scale: 1 })],
  resolve: { alias: { '@': folder('app'), '#contract': folder('contract') } },
  css: { postcss: { plugins: [rpxToVw] } },
  publicDir: false,
  build: {
    assetsDir: 'build',
    target: 'es2022',
    rolldownOptions: { input: ['app/index.html', 'desk/index.html'] },
  },
})
