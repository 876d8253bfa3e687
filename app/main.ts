import type { Component } from 'vue'
import { createApp } from 'vue'
import App from './App.vue'
import { endFailure } from './common/failures'
import './common/icons.css'
import './common/theme.css'
import { youngGuard } from './common/youngGuard'
import { tellOfCutTexts } from './kit/cutTexts'
import { listenToKeys } from './kit/keys'
import { definePages, relaunch } from './kit/pages'
import { isFramed } from './kit/phone'
import { standInForPictures } from './kit/pictures'
import { listenToPhone } from './kit/runtime'
import firstPage from './pages/login/login.vue'
import PhoneOnLargeScreen from './PhoneOnLargeScreen.vue'
import { routes } from './routes'
import brokenPicture from './static/broken.svg'

const files = import.meta.glob<{ default: Component }>(['./pages/**/*.vue', '!./pages/login/login.vue'])
const loaders = Object.entries(files).map(([file, load]) => [file.slice(2, -4), load])
// The first page comes with this file, not after it.
const built = {
  ...Object.fromEntries(loaders),
  [routes[0]!.path]: () => Promise.resolve({ default: firstPage }),
}
definePages(routes, built, youngGuard)

/**
 * A computer, or a tablet, however it is held. The window doesn't tell: it may be narrow now and wide later, and
 * nothing that is open in the app may get lost by that.
 */
const onLargeScreen =
  !isFramed && screen.width >= 700 && (screen.height >= 600 || matchMedia('(pointer: fine)').matches)
const app = createApp(onLargeScreen ? PhoneOnLargeScreen : App)
app.config.errorHandler = endFailure
window.addEventListener('unhandledrejection', (event) => {
  event.preventDefault()
  endFailure(event.reason)
})
standInForPictures(brokenPicture)
// The second tap of a double tap must not close what the first one is opening.
window.addEventListener(
  'click',
  (event) => {
    if (event.target instanceof Element && event.target.matches('.van-overlay.van-fade-enter-active'))
      event.stopPropagation()
  },
  true,
)

function start() {
  app.mount('#app')
  if (onLargeScreen) return
  if (!('ontouchstart' in window)) void import('./kit/mouse')
  listenToPhone()
  listenToKeys()
  tellOfCutTexts()
  void relaunch(routes[0]!.path)
}

// The youngest function that the app uses: whoever has it has them all. Up to here, and while the files of the first
// load are read, older phones have to do without.
if ('any' in AbortSignal) start()
else void import('./kit/olderPhones').then(start)
