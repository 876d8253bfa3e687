import { accountCalls } from '#contract/shop/account'
import { accepted, Refusal } from '../../answer'
import { countUse } from '../../limits'
import { createUser, userByAccount, userByMobile } from '../../rules/accounts'
import { checkMobile } from '../../rules/captchas'
import { hashPassword } from '../../rules/passwords'
import { serve, waitFor } from '../../serve'

/** The shop server shares its accounts with the app server. */
export const account = serve(
  { 'user/register': accountCalls['user/register'] },
  {
    'user/register': waitFor(
      ({ address }, { username, password, mobile }) => {
        if (!/^[\w-]{6,16}$/.test(username)) throw new Refusal('用户名不符合规范')
        if (!/^[a-z\d]{6,18}$/i.test(password)) throw new Refusal('密码不符合规范')
        checkMobile(mobile)
        countUse({ registrations: address })
        return hashPassword(password)
      },
      (work, { username, mobile }, password_hash) => {
        if (userByAccount(work.db, username)) throw new Refusal('用户名已被使用')
        if (userByMobile(work.db, mobile)) throw new Refusal('手机号已注册，请直接登录')
        // Nothing proves the number yet. Its owner binds it later, with a code.
        createUser(work, { username, password_hash })
        return accepted('注册成功，请登录后绑定手机号')
      },
    ),
  },
)
