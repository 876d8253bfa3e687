import { execFileSync } from 'node:child_process'

/** Runs the ffmpeg of this computer, which draws a film much faster than the server's own could. */
export function ffmpeg(...options: string[]) {
  execFileSync('ffmpeg', ['-hide_banner', '-loglevel', 'error', '-nostdin', '-y', ...options], {
    stdio: 'inherit',
  })
}
