/*
 * Builds SVG markup for shop goods as strings to be set into larger drawings. Gradients, embedded
 * photos and clipped screens are combined with hand-written paths, and some things reuse emojis,
 * moved, mirrored or with a part removed. The whole table is built while the module loads: its
 * photos are read synchronously then, a missing one fails the import, and the helpers have to be
 * declared above the table. The ids of gradients, patterns and clips are fixed names, unlike the
 * numbered ones inside emojis, so different drawings that meet in one document must not share an
 * id.
 */
import { readFileSync } from 'node:fs'
import { emoji } from '../emoji'
import { stops } from '../shapes'

/** A picture of the local server, to be put into a drawing. */
export const photo = (name: string) =>
  `data:image/jpeg;base64,${readFileSync(new URL(`../../../server/assets/pictures/${name}.jpg`, import.meta.url), 'base64')}`

/** A gradient from the left to the right, or else downwards. */
export const shading = (id: string, colours: string[], down = false) =>
  `<linearGradient id="${id}" ${down ? 'x2="0" y2="1"' : ''}>${stops(...colours)}</linearGradient>`

/**
 * Shows a photo as a lit display. "slice" scales the photo until it covers the whole rectangle and
 * crops what hangs over, so its proportions stay; the clip path rounds the corners of photo and
 * glare alike. The glare covers 70 percent of the width at the top and 20 percent at the bottom:
 * for the phone, with x 112 and width 104, its slanting edge runs from 184.8 down to 132.8. The
 * clip's id comes from the photo's name, so two screens of different sizes in one document need
 * different photos.
 */
const screen = (name: string, x: number, y: number, width: number, height: number, round: number) =>
  `<clipPath id="${name}-screen"><rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}"/></clipPath>
  <g clip-path="url(#${name}-screen)"><image href="${photo(name)}" x="${x}" y="${y}" width="${width}" height="${height}" preserveAspectRatio="xMidYMid slice"/>
  <path fill="#fff" opacity=".13" d="M${x} ${y}h${width * 0.7}L${x + width * 0.2} ${y + height}H${x}z"/></g>`

/** Things that no emoji shows as shops sell them now. They are 256 wide and high. */
export const own: Record<string, string> = {
  phone: `<defs>${shading('phone-back', ['#8fa6ff', '#b9a4ff', '#7f8cf0'])}${shading('phone-edge', ['#3b4066', '#8b90b8', '#2a2d48'])}</defs>
    <g transform="rotate(-9 90 250)"><rect x="36" y="14" width="118" height="232" rx="24" fill="url(#phone-edge)"/>
      <rect x="39" y="17" width="112" height="226" rx="21" fill="url(#phone-back)"/>
      <rect x="48" y="27" width="50" height="78" rx="18" fill="#fff" opacity=".3"/>
      <g fill="#1b1d33" stroke="#dfe3ff" stroke-width="3"><circle cx="73" cy="48" r="14"/><circle cx="73" cy="84" r="14"/></g>
      <g fill="#6f86ff"><circle cx="69" cy="44" r="4"/><circle cx="69" cy="80" r="4"/></g></g>
    <rect x="104" y="20" width="120" height="234" rx="25" fill="url(#phone-edge)"/><rect x="107" y="23" width="114" height="228" rx="22" fill="#0d0f1d"/>
    ${screen('rose-lake', 112, 28, 104, 218, 18)}
    <circle cx="164" cy="40" r="5" fill="#0d0f1d"/>
    <g fill="#fff" font-family="Noto Sans SC" text-anchor="middle"><text x="164" y="88" font-size="34" font-weight="500">9:41</text></g>
    <g opacity=".92"><rect x="121" y="212" width="20" height="20" rx="6" fill="#5ad37a"/><rect x="143" y="212" width="20" height="20" rx="6" fill="#ffb23f"/><rect x="165" y="212" width="20" height="20" rx="6" fill="#5b7cff"/><rect x="187" y="212" width="20" height="20" rx="6" fill="#ff6f8a"/></g>`,
  'open-laptop': `<defs>${shading('laptop-deck', ['#d9dde8', '#f7f8fc'], true)}${shading('laptop-rim', ['#c4c9d8', '#8d93a8'], true)}</defs>
    <rect x="26" y="34" width="204" height="140" rx="10" fill="#23273a"/>${screen('lilac-hills', 32, 40, 192, 126, 4)}
    <path fill="url(#laptop-deck)" d="M26 172h204l24 44H2z"/><path fill="url(#laptop-rim)" d="M2 216h252q-2 9-12 9H14q-10 0-12-9z"/>
    <path fill="#3a4058" d="M36 177h184l12 20H24z"/><g stroke="#dfe3ee" stroke-width="1.6"><path d="M33 183.500h190M29 190h198"/><path d="M52 177l-8 20M70 177l-6 20M88 177l-4 20M106 177l-2 20M124 177l-1 20M142 177l1 20M160 177l3 20M178 177l5 20M196 177l7 20"/></g>
    <path fill="#c9cedc" d="M100 200h56l4 13H96z"/>`,
  'smart-watch': `<defs>${shading('watch-strap', ['#2f4f8f', '#5f8ad6', '#2b4680'])}${shading('watch-case', ['#f4f5fa', '#9aa1b6', '#dfe3ee'])}</defs>
    <path fill="url(#watch-strap)" d="M88 6q40-8 80 0l10 62H78zM78 188h100l-10 62q-40 8-80 0z"/><rect x="194" y="104" width="12" height="32" rx="5" fill="#8b91a6"/>
    <rect x="58" y="54" width="140" height="148" rx="38" fill="url(#watch-case)"/><rect x="64" y="60" width="128" height="136" rx="33" fill="#0c0e18"/>
    <path fill="#ff6b81" d="M128 176c-26-18-34-28-34-41 0-20 25-25 34-8 9-17 34-12 34 8 0 13-8 23-34 41z"/>
    <path fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round" stroke-linejoin="round" d="M78 146h30l8-14 12 26 9-16 5 4h36"/>
    <text x="128" y="92" text-anchor="middle" font-family="Noto Sans SC" font-size="23" font-weight="500" fill="#fff">10:08</text>`,
  'fish-bowl': `<defs>${shading('bowl-water', ['#8fe3ff', '#2f9fe0'], true)}</defs>
    <path fill="#dff5ff" opacity=".55" d="M70 30h116q54 34 54 104 0 66-52 100H68q-52-34-52-100Q16 64 70 30z"/><path fill="url(#bowl-water)" opacity=".8" d="M30 84h196q12 24 12 50 0 62-52 96H70q-52-34-52-96 0-26 12-50z"/>
    <path fill="#f3d9a0" d="M40 202q88-22 176 0-10 16-30 28H70q-20-12-30-28z"/><g transform="translate(150 128)">${emoji('coral', 80)}</g><g transform="translate(42 88)">${emoji('tropical-fish', 112)}</g>
    <g fill="#fff" opacity=".8"><circle cx="42" cy="106" r="6"/><circle cx="54" cy="90" r="4"/><path d="M34 118q-6 44 18 76l6-4q-20-32-14-72z" opacity=".7"/></g><ellipse cx="128" cy="31" rx="59" ry="9" fill="#f4fcff" stroke="#a9dcef" stroke-width="4"/>`,
  'flat-television': `<defs>${shading('tv-edge', ['#50566b', '#1b1d29'], true)}</defs>
    <path fill="#3a3f52" d="M52 196h14l-10 26H38zM190 196h14l14 26h-18z"/>
    <rect x="2" y="46" width="252" height="154" rx="7" fill="url(#tv-edge)"/>${screen('snow-peaks', 7, 51, 242, 142, 3)}`,
  monitor: `<defs>${shading('monitor-edge', ['#e9ecf5', '#aab0c4'], true)}${shading('monitor-foot', ['#c3c8d8', '#f5f7fc', '#a9aec0'])}</defs>
    <path fill="url(#monitor-foot)" d="M112 180h32l5 44h-42z"/><rect x="74" y="220" width="108" height="11" rx="5.5" fill="url(#monitor-foot)"/>
    <rect x="8" y="34" width="240" height="154" rx="10" fill="url(#monitor-edge)"/><rect x="13" y="39" width="230" height="136" rx="6" fill="#11131f"/>
    ${screen('northern-lights', 16, 42, 224, 130, 4)}`,
  speaker: `<defs>${shading('speaker-body', ['#2f8f86', '#59c6b6', '#3aa598', '#1d6b66'])}${shading('speaker-top', ['#e9fffb', '#9fdcd2'], true)}
      <pattern id="speaker-cloth" width="7" height="7" patternUnits="userSpaceOnUse" patternTransform="rotate(45)"><circle cx="2" cy="2" r="1.5" fill="#0b3f3c" opacity=".5"/></pattern></defs>
    <path fill="url(#speaker-body)" d="M62 38a66 20 0 0 1 132 0v182a66 22 0 0 1-132 0z"/><path fill="url(#speaker-cloth)" d="M62 38a66 20 0 0 1 132 0v182a66 22 0 0 1-132 0z"/>
    <ellipse cx="128" cy="38" rx="66" ry="20" fill="url(#speaker-top)"/><ellipse cx="128" cy="38" rx="50" ry="14" fill="#2b7d76"/><ellipse cx="128" cy="38" rx="50" ry="14" fill="none" stroke="#8affea" stroke-width="3"/>
    <g fill="none" stroke="#eafffb" stroke-width="4" stroke-linecap="round"><path d="M120 38h16M128 33v10M98 38h10M148 38h10"/></g>
    <rect x="92" y="188" width="72" height="20" rx="10" fill="#f3fffd"/><text x="128" y="203" text-anchor="middle" font-family="Noto Sans SC" font-size="13" font-weight="900" fill="#2b7d76">YUEMI</text>
    <path fill="none" stroke="#ffb84f" stroke-width="9" stroke-linecap="round" d="M192 60c32 8 32 46 4 54"/>`,
  polish: `<defs>${shading('polish-cap', ['#1c1c28', '#5c5c70', '#22222e', '#101018'])}${shading('polish-glass', ['#d1214f', '#ff5d86', '#f03a68', '#a80f3b'])}</defs>
    <path fill="url(#polish-cap)" d="M102 10q26-8 52 0l6 112H96z"/><rect x="100" y="118" width="56" height="16" fill="#e7c07a"/>
    <path fill="url(#polish-glass)" d="M70 156q0-24 30-24h56q30 0 30 24v72q0 20-20 20H90q-20 0-20-20z"/>
    <path fill="#fff" opacity=".55" d="M82 160q2-14 16-14v86q-16 0-16-12z"/><path fill="#fff" opacity=".25" d="M166 148h7v88h-7z"/>
    <text x="134" y="202" text-anchor="middle" font-family="Noto Sans SC" font-size="19" font-weight="900" fill="#fff">MIYA</text>`,
  charger: `<defs>${shading('charger-face', ['#ffffff', '#dfe4f0'], true)}${shading('charger-side', ['#c6cddd', '#a4acc2'])}</defs>
    <g fill="#c9a35a"><rect x="92" y="8" width="12" height="48" rx="4"/><rect x="140" y="8" width="12" height="48" rx="4"/></g>
    <path fill="url(#charger-side)" d="M170 50l34 16q8 4 8 14v118q0 8-8 12l-36 22z"/><rect x="52" y="48" width="134" height="186" rx="22" fill="url(#charger-face)"/>
    <rect x="92" y="176" width="54" height="20" rx="10" fill="#4a5168"/><rect x="100" y="183" width="38" height="6" rx="3" fill="#98a2bd"/>
    <path fill="#ff8f3f" d="M126 76l-30 46h20l-6 34 32-48h-21z"/>`,
  'bike-helmet': `<defs>${shading('helmet-shell', ['#ff8a5c', '#f2413f', '#b8203a'], true)}</defs>
    <path fill="none" stroke="#3a3f55" stroke-width="8" d="M60 160q20 58 74 74 40-30 52-74M134 234l-14-70"/><rect x="118" y="222" width="30" height="18" rx="5" fill="#252838"/>
    <path fill="#2a2d3f" d="M10 150q118 44 238-6v20q-120 40-232 10z"/>
    <path fill="url(#helmet-shell)" d="M6 152C6 66 70 22 138 24c70 2 112 54 112 122-30 16-70 18-120 18S40 166 6 152z"/>
    <g fill="#3b1526"><path d="M40 122q22-62 72-80-32 36-42 88-18 0-30-8zM98 130q8-62 44-90 0 44-10 92zM160 132q10-44 2-88 38 26 40 82-18 6-42 6z"/></g>
    <path fill="none" stroke="#fff" opacity=".6" stroke-width="6" stroke-linecap="round" d="M22 118Q38 62 88 40"/>`,
  /** Without the moon. */
  tent: emoji('tent', 256).replace(/<path[^>]*d="M28\.662 12\.995[^>]*>/g, ''),
  'flip-flops': `<g transform="translate(-14 30) rotate(-6 100 100)">${emoji('thong-sandal', 200)}</g><g transform="translate(270 30) rotate(6) scale(-1 1)">${emoji('thong-sandal', 200)}</g>`,
  hanger: `<g fill="none" stroke-linecap="round" stroke-linejoin="round"><path stroke="#a9afbf" stroke-width="6" d="M128 106V88q22-8 20-28-3-18-22-18-16 0-20 16"/><path stroke="#c98f57" stroke-width="13" d="M26 150L128 106l102 44"/></g>`,
}
