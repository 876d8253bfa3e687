/*
 * Mounts the desk's root component on the `#desk` element, with its stylesheet.
 */
import { createApp } from 'vue'
import Desk from './Desk.vue'
import './desk.css'

createApp(Desk).mount('#desk')
