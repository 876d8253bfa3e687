/** Why a new password is too easy to guess, if it is. How long it has to be, each form says itself. */
export function VerifyPassword(password: string) {
  if (/^\d+$/.test(password)) return '密码不能全是数字'
  if (/^[a-z]+$/i.test(password)) return '密码过于简单'
}
