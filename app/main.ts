import type { Component } from 'vue'
import { createApp } from 'vue'
import App from './App.vue'
import './common/icons.css'
import './common/theme.css'
import { definePages, relaunch } from './kit/pages'
import { listenToPhone } from './kit/runtime'
import { routes } from './routes'

const files = import.meta.glob<{ default: Component }>('./pages/**/*.vue')
definePages(
  routes,
  Object.fromEntries(Object.entries(files).map(([file, load]) => [file.slice(2, -4), load])),
)

createApp(App).mount('#app')
listenToPhone()
void relaunch(routes[0]!.path)
