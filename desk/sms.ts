import { ask, useNews } from './calls'

/** All texts that the server has sent lately. The whole desk asks for them once. */
export const { news: texts } = useNews(() => ask('sms', {}), 2)
