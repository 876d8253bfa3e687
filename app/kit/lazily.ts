import { defineAsyncComponent, type Component } from 'vue'
import { tellMissing } from './update'

/** A component that is fetched when it first shows. After a hiccup of the network it only comes later. */
export const lazily = <Shown extends Component>(loader: () => Promise<{ default: Shown }>) =>
  defineAsyncComponent<Shown>({
    loader,
    onError(_error, retry, _fail, attempts) {
      if (attempts === 1) void tellMissing('网络连接失败，正在重试')
      setTimeout(retry, 1000)
    },
  })
