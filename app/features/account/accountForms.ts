import type { Answer } from '#contract/call'
import { paymentPasswordRefusal } from '#contract/shop/account'
import { $shop } from '@/common/http'
import { useSession } from '@/common/session'
import { isMobile } from '@/common/texts'
import { reactive } from 'vue'

/** What can be typed into the forms of the shop account. */
interface Input {
  username: string
  /** The new one. */
  password: string
  confirm_password: string
  old: string
  mobile: string
  code: string
  wechat: string
  yphone: string
  /** The picture of the payment code. */
  paycode: string
}

interface Form {
  fields: { name: keyof Input; label?: string; placeholder: string; type?: 'password' | 'tel' }[]
  /** Told below the fields, or in place of them. */
  hint?: string
  /** Where the code goes, unless the user types that. */
  mobile?: string
  /** Why it can't be sent yet. */
  refusal?: () => string | undefined
  send: () => Promise<Answer<null>>
}

export function accountForms() {
  const { wechat, wechat_money_qr: paycode, mobile } = useSession().userInfo.value
  const input = reactive<Input>({
    username: '',
    password: '',
    confirm_password: '',
    old: '',
    mobile: '',
    code: '',
    wechat,
    yphone: mobile,
    paycode,
  })

  const forms: Record<string, Form> = {
    username: {
      fields: [
        { name: 'username', placeholder: '用户名' },
        { name: 'password', placeholder: '密 码', type: 'password' },
        { name: 'confirm_password', placeholder: '确认密码', type: 'password' },
        { name: 'mobile', placeholder: '手机号', type: 'tel' },
        { name: 'code', placeholder: '验证码' },
      ],
      hint: '用户名用来登录，会代替原来的。保存后，其他手机会退出登录。',
      refusal() {
        if (input.username.length < 6) return '用户名字符长度6个字符及以上'
        if (input.password.length < 8) return '密码至少8个字符'
        if (input.confirm_password !== input.password) return '确认密码输入不一致'
        if (!isMobile(input.mobile)) return '手机号不符合标准'
      },
      send() {
        const { username, password, confirm_password, mobile, code } = input
        const sent = { username, password, confirm_password, mobile, code }
        return $shop('user/adduserinfo', 'post', { type: 'username', ...sent })
      },
    },

    mobile: {
      fields: [
        { name: 'mobile', placeholder: '手机号', type: 'tel' },
        { name: 'code', placeholder: '验证码' },
      ],
      refusal: () => (/^[a-z\d]{4}$/i.test(input.code) ? undefined : '验证码不正确'),
      send: () =>
        $shop('user/adduserinfo', 'post', { type: 'mobile', mobile: input.mobile, code: input.code }),
    },

    password: {
      fields: [
        { name: 'old', label: '原密码:', placeholder: '请输入原密码', type: 'password' },
        { name: 'password', label: '新密码:', placeholder: '请输入新密码', type: 'password' },
        { name: 'confirm_password', label: '确认密码:', placeholder: '请确认密码', type: 'password' },
      ],
      hint: '没有设置过密码的，原密码不用填。修改后，其他手机会退出登录。',
      refusal() {
        if (input.password.length < 8) return '密码至少8个字符'
        if (input.confirm_password !== input.password) return '密码确认失败'
      },
      send: () =>
        $shop('user/adduserinfo', 'post', { type: 'password', value: input.password, old: input.old }),
    },

    paypwd: {
      fields: [
        { name: 'password', placeholder: '支付密码，6-16位字母和数字', type: 'password' },
        { name: 'confirm_password', placeholder: '确认支付密码', type: 'password' },
        { name: 'code', placeholder: '验证码' },
      ],
      mobile,
      refusal() {
        if (input.confirm_password !== input.password) return '密码确认失败'
        return paymentPasswordRefusal(input.password)
      },
      send: () =>
        $shop('user/adduserinfo', 'post', { type: 'paypwd', value: input.password, code: input.code }),
    },

    channel: {
      fields: [
        { name: 'wechat', placeholder: '微信号' },
        { name: 'yphone', placeholder: '手机号(重要)', type: 'tel' },
      ],
      refusal() {
        if (!input.wechat) return '请正确填写微信账号!'
        if (!isMobile(input.yphone)) return '手机格式不正确!'
      },
      send() {
        const { wechat, yphone, paycode } = input
        return $shop('user/registerchannel', 'post', { wechat, yphone, paycode })
      },
    },
  }

  /** The others have nothing to fill in, and send what they were opened with. */
  const bare = (type: string, value?: string): Form => ({
    fields: [],
    hint: type === 'email' ? '我们用手机号联系你，不用填写邮箱' : undefined,
    send: () => $shop('user/adduserinfo', 'post', { type: type as 'nickname', value }),
  })

  return {
    input,
    formOf: (type: string, value?: string) => (Object.hasOwn(forms, type) ? forms[type]! : bare(type, value)),
  }
}
