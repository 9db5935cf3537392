// Small pictures of the platform: modules, apps, map markers, badges, placeholders. The line symbols are Lucide's (ISC licence).
// Other companies are told by what they sell, never by their logos.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { circle, close, draw, ellipse, group, line, mark, path, rect, times } from './kit.mjs'

/**
 * Cuts everything up to the end of the opening svg tag, and the closing tag, so that the bare
 * shapes can sit inside another drawing. The stroke settings go with that tag, which is why
 * drawn() sets its own on the group. A name that the package lacks stops the script with a read
 * error.
 */
const symbol = (name) => readFileSync(join(import.meta.dirname, '../../../node_modules/lucide-static/icons', `${name}.svg`), 'utf8').replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')
/** A line symbol in the middle of a square. */
const drawn = (name, colour, size, middle, width = 1.8) =>
  `<g transform="translate(${middle - size / 2} ${middle - size / 2}) scale(${size / 24})" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round">${symbol(name)}</g>`

/**
 * Each tone is a pair, the gradient's start and its darker end. The dark one is also used alone,
 * for the outline of the demo areas.
 */
const tones = {
  orange: ['#ff8a3d', '#e04f14'], teal: ['#37b79b', '#167a6c'], blue: ['#5b9df0', '#2b63c4'], violet: ['#9a83ee', '#6146c9'], rose: ['#f2758c', '#c9304f'],
  amber: ['#ffc24a', '#e38b12'], slate: ['#8b8799', '#565264'], green: ['#74c26a', '#3a8a45'], brown: ['#c58a62', '#8a5636'], cyan: ['#4fc0d6', '#1d86a3'],
}
/**
 * The symbol is 62 units wide around the middle 60, so it runs from 29 to 91. The gradient's id is
 * the same in pin() and badge(), so one drawing can hold only one of these: with two, both would
 * take the first one's colours.
 */
const tile = (name, tone, corner) => `
  <defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${tones[tone][0]}"/><stop offset="1" stop-color="${tones[tone][1]}"/></linearGradient></defs>
  ${rect(0, 0, 120, 120, 'url(#g)', corner)}${circle(96, 20, 46, '#fff', 'opacity=".13"')}${drawn(name, '#fff', 62, 60)}`
/**
 * Returns a list of promises with the drawings already begun, so the caller must await them. The
 * ending of the file name decides the corner: png gets a radius of 28, while jpg, jpeg and webp
 * stay square. JPEG has no transparency to leave behind a round corner.
 */
const tiles = (folder, list) => Object.entries(list).map(([file, [name, tone]]) => draw(`${folder}/${file}`, tile(name, tone, file.endsWith('png') ? 28 : 0), [120, 120], { scale: 2, colours: 64 }))

const clients = { user: 'orange', merchant: 'teal', delivery: 'blue' }
const channels = { app: 'smartphone', h5: 'globe', 'h5-wx': 'message-circle-more', 'mp-wx': 'blocks', 'mp-ali': 'wallet-cards', 'mp-tt': 'eighth-note', 'mp-ks': 'clapperboard', 'mp-qq': 'bird' }
/**
 * Crosses three clients with eight channels into 24 tiles. The symbol tells the channel and the
 * colour the client: takeout-h5-wx-user.png gets 'message-circle-more' in orange. A new client or
 * channel needs just one entry above.
 */
const clientApps = Object.fromEntries(Object.entries(clients).flatMap(([client, tone]) => Object.entries(channels).map(([channel, name]) => [`takeout-${channel}-${client}.png`, [name, tone]])))

// These three lists are drawn side by side, and one failure ends the script. The pictures further
// down are awaited one after another.
await Promise.all([
  ...tiles('app', {
    'sys.png': ['settings-2', 'slate'], 'takeout.png': ['shopping-bag', 'orange'], 'store.png': ['utensils-crossed', 'teal'], 'agent.png': ['handshake', 'violet'], 'scrm.png': ['users-round', 'green'],
    'sv.png': ['waypoints', 'blue'], 'im.png': ['messages-square', 'rose'], 'takeout-short-link.png': ['link', 'cyan'], 'takeout-diy.png': ['layout-template', 'rose'], 'takeout-scene.png': ['shapes', 'violet'],
    'takeout-transfer-station.png': ['warehouse', 'cyan'], 'takeout-vip.png': ['crown', 'amber'], 'takeout-recommend.png': ['sparkles', 'violet'], 'takeout-combo-purchase.png': ['gift', 'rose'], ...clientApps,
  }),
  ...tiles('sv', { 'meituan.png': ['shopping-bag', 'amber'], 'tb.jpg': ['zap', 'orange'], 'douyin.png': ['eighth-note', 'slate'], 'jd.png': ['package', 'rose'] }),
  ...tiles('other', {
    'kfc.png': ['drumstick', 'amber'], 'mcdonalds.png': ['hamburger', 'teal'], 'pizza-hut.jpg': ['pizza', 'orange'], 'tastien.png': ['sandwich', 'brown'], 'dicos.png': ['drumstick', 'violet'], 'burger-king.png': ['hamburger', 'blue'],
    'cotti-coffee.jpeg': ['coffee', 'green'], 'luckin-coffee.jpg': ['coffee', 'brown'], 'starbucks-coffee.jpg': ['coffee', 'violet'], 'naixue.png': ['cup-soda', 'rose'], 'hey-tea.jpeg': ['cup-soda', 'cyan'],
    'chagee.png': ['cup-soda', 'orange'], 'molly.png': ['flower-2', 'green'],
    'make.png': ['route', 'rose'], 'sf.jpg': ['truck', 'slate'], 'shansong.png': ['zap', 'blue'], 'fengniao.jpg': ['timer', 'cyan'], 'mt.jpg': ['bike', 'amber'], 'dada.webp': ['package', 'blue'],
    'UU.png': ['footprints', 'orange'], 'qx.png': ['waypoints', 'orange'], 'gxd.webp': ['package-check', 'green'], 'kfw.jpg': ['gauge', 'teal'], 'caocao.jpg': ['car', 'rose'], 'kovra.png': ['network', 'violet'],
  }),
])

// Markers of the map: the tip stands on the place.
const pin = (text, tone) => `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${tones[tone][0]}"/><stop offset="1" stop-color="${tones[tone][1]}"/></linearGradient></defs>
  ${path('M46 90C40 76 11 62 11 37a35 35 0 0 1 70 0C81 62 52 76 46 90z', 'url(#g)', 'stroke="#fff" stroke-width="4" stroke-linejoin="round"')}${text}`
/**
 * The head of the pin is a circle around (46, 37). A baseline at 50 sets the 36 unit letter about
 * in its middle.
 */
const word = (text) => `<text x="46" y="50" font-family="Noto Sans CJK SC" font-weight="700" font-size="36" text-anchor="middle" fill="#fff">${text}</text>`
/**
 * The keys are the file names. The selected marker keeps the letter of the pick-up and differs by
 * colour alone.
 */
const markers = { qu: [word('取'), 'orange'], song: [word('送'), 'teal'], station: [word('转'), 'violet'], 'map-qu': [word('取'), 'orange'], 'map-select': [word('取'), 'blue'], 'map-song': [word('送'), 'teal'] }
// The tip lies at (46, 90) on a canvas of 92. The white outline reaches 2 units beyond the shape,
// so it just fits; a thicker one would be cut off at the bottom.
for (const [name, [text, tone]] of Object.entries(markers)) await draw(`map/${name}.png`, pin(text, tone), [92, 92], { colours: 64 })
// Its tip lies 47 of 66 points down, in the middle of a ripple.
await draw('map/location.png', `${ellipse(58.5, 96, 46, 24, '#e5571c', 'opacity=".16"')}${ellipse(58.5, 96, 25, 13, '#e5571c', 'opacity=".28"')}
  ${path('M58.5 94C54 78 29 66 29 38a29.5 29.5 0 0 1 59 0C88 66 63 78 58.5 94z', '#e5571c', 'stroke="#fff" stroke-width="4" stroke-linejoin="round"')}${circle(58.5, 38, 12, '#fff')}`, [117, 132], { colours: 64 })
// A rider from above, who faces up until the map turns him.
await draw('map/deliverer.png', `${circle(46, 46, 38, '#fff', 'stroke="#e5571c" stroke-width="4"')}${path('M46 1l10 13H36z', '#e5571c')}
  ${rect(42, 14, 8, 66, '#3c3744', 4)}${rect(25, 24, 42, 6, '#3c3744', 3)}${ellipse(46, 45, 17, 11, '#f2a33a')}${line('M33 43L29 29M59 43L63 29', '#f2a33a', 6)}${circle(46, 41, 10, '#e5571c', 'stroke="#fff" stroke-width="2"')}${rect(33, 55, 26, 22, '#e5571c', 4)}${rect(37, 59, 18, 14, '#ff8a3d', 2)}`, [92, 92], { colours: 64 })

// Badges
await draw('takeout/vip.png', `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#ffe3a1"/><stop offset="1" stop-color="#e9a227"/></linearGradient></defs>
  ${circle(48, 48, 45, 'url(#g)', 'stroke="#fff" stroke-width="5"')}${path('M23 36l13 12 12-20 12 20 13-12-5 33H28z', '#6b3f0a', 'stroke="#6b3f0a" stroke-width="3" stroke-linejoin="round"')}${circle(48, 57, 4, '#ffe3a1')}`, [96, 96], { colours: 64 })
for (const [place, colour, dark] of [[1, '#ffc23d', '#c97f0a'], [2, '#c9cfdb', '#7f899c'], [3, '#e5a273', '#a5603a']]) {
  // The ribbons come first so that the medal covers their lower ends. The place number serves as
  // file name and as digit.
  await draw(`ui/top${place}.png`, `${path('M30 4h16l10 30H42zM70 4H54L44 34h14z', '#e5571c')}${circle(50, 62, 33, colour)}${circle(50, 62, 25, 'none', `stroke="${dark}" stroke-width="3" opacity=".6"`)}<text x="50" y="75" font-family="Manrope" font-weight="800" font-size="36" text-anchor="middle" fill="${dark}">${place}</text>`, [100, 100], { colours: 48 })
}
// The bag is stacked from back to front: body, flap, handle, then the mark. The handle starts and
// ends at y 54, below the flap's edge at 44, so it seems to hang on the front.
await draw('takeout/point.png', `${circle(60, 60, 60, '#ffe9cf')}${path('M34 44h52l-5 52H39z', '#e8b27a')}${path('M34 44l6-10h40l6 10z', '#d3965b')}${line('M48 54v-8a12 12 0 0 1 24 0v8', '#8a5636', 4)}${group(44, 62, mark('#c9481a', '#ffb13d'), { scale: 0.48 })}`, [120, 120], { scale: 1.5, colours: 64 })
// Each dot is drawn straight above the centre, on the rim of the pale disc, and then turned: 12,
// 57, 102 degrees and so on to 327. Even ones are green with radius 6, odd ones orange with radius
// 4. The farthest point is 98 from the centre, still inside the canvas.
await draw('takeout/pay-success.png', `${circle(100, 100, 92, '#37b76a', 'opacity=".14"')}${circle(100, 100, 70, '#25a55c')}${line('M68 102l23 23 44-47', '#fff', 13)}${times(8, (at) => group(100, 100, circle(0, -92, at % 2 ? 4 : 6, at % 2 ? '#ffb13d' : '#37b76a'), { turn: at * 45 + 12 }))}`, [200, 200], { colours: 64 })
// The flap's lower edge and the golden line follow the same curve, so change both together. At its
// middle the curve reaches 0.5 × 286 + 0.5 × 470 = 378, which is the height of the seal's centre.
// The specks are scattered by remainders rather than by chance, so every run gives the same
// picture: number 3 lies at (111, 89). Their y stays between 40 and 239, above the flap's edge.
await draw('takeout/redBg.png', `${rect(0, 0, 600, 800, '#d9352b', 36)}${path('M0 36a36 36 0 0 1 36-36h528a36 36 0 0 1 36 36v250Q300 470 0 286z', '#e8493a')}${line('M0 286Q300 470 600 286', '#ffcf7a', 5)}${circle(300, 378, 66, '#ffcf7a')}${circle(300, 378, 54, 'none', 'stroke="#e8a53c" stroke-width="4"')}${group(265, 343, mark('#d9352b', '#e8a53c'), { scale: 1.1 })}${times(14, (at) => circle(40 + ((at * 197) % 520), 40 + ((at * 83) % 200), 3 + (at % 3), '#ffcf7a', 'opacity=".5"'))}`, [600, 800], { colours: 64 })
// The arcs in both sides bite half circles of radius 22 from y 78 to 122, centred on the height of
// 200. The dotted line at x 150 parts the stub with the mark from the rest.
await draw('activity/coupon.png', `${path('M16 0h448a16 16 0 0 1 16 16v62a22 22 0 0 0 0 44v62a16 16 0 0 1-16 16H16a16 16 0 0 1-16-16v-62a22 22 0 0 0 0-44V16A16 16 0 0 1 16 0z', '#f2693a')}${circle(420, 20, 120, '#fff', 'opacity=".1"')}${line('M150 18v164', '#fff', 4, 'stroke-dasharray="2 13" opacity=".8"')}${group(38, 62, mark('#fff', '#ffd08a'), { scale: 1.2 })}`, [480, 200], { colours: 64 })

// Placeholders, in greys that serve a light and a dark page
const placeholder = (name) => `${rect(0, 0, 300, 300, '#8d8a98', 12, 'opacity=".13"')}${drawn(name, '#9a97a5', 96, 150, 1.4)}`
// Two names share the 'image' symbol, so emptyPic and emptyImage come out alike. The ground is
// only 13 percent opaque and lets the page's own colour through.
for (const [file, name] of Object.entries({ emptyPic: 'image', emptyImage: 'image', emptyFile: 'file-text', emptyArticle: 'newspaper' })) await draw(`ui/${file}.png`, placeholder(name), [300, 300], { colours: 32 })
// The triangle spans x 228 to 262, yet its centre of mass is near 239, so it looks centred in the
// disc around 240. Centring its box instead would make it seem too far left.
await draw('ui/emptyVideo.png', `${rect(0, 0, 480, 270, '#2b2930')}${circle(240, 135, 38, '#fff', 'opacity=".16"')}${path('M228 115v40l34-20z', '#fff', 'stroke="#fff" stroke-width="5" stroke-linejoin="round"')}`, [480, 270], { colours: 32 })
// Five strips of 24 units fill the awning from x 40 to 160. Even ones are orange, so both outer
// strips are; an even count would break that. The bar is drawn last to hide their square tops.
await draw('ui/shop.png', `${rect(0, 0, 200, 200, '#fff0df', 40)}${rect(46, 92, 108, 66, '#fff8ee', 4)}${rect(60, 108, 40, 30, '#ffd58c', 3)}${rect(112, 108, 28, 50, '#a9603d', 3)}${rect(38, 154, 124, 8, '#b9542c', 3)}${times(5, (at) => path(`M${40 + at * 24} 48h24v38a12 12 0 0 1-24 0z`, at % 2 ? '#fff8ee' : '#e5571c'))}${rect(38, 42, 124, 10, '#b9542c', 4)}`, [200, 200], { colours: 64 })

// Headings of the app centre's four groups, which have no other caption
for (const [file, title, name, colour] of [['t-qd', '渠道应用', 'app-window', '#e5571c'], ['t-yw', '业务应用', 'briefcase-business', '#2f9b86'], ['t-yx', '营销应用', 'megaphone', '#d8495a'], ['t-gj', '工具应用', 'wrench', '#7a62dd']]) {
  // Four letters of 27 units run from x 58 to about 166 of 176. A fifth would pass the edge, so a
  // longer title needs a wider canvas.
  await draw(`app/${file}.png`, `${rect(0, 0, 44, 44, colour, 12)}${drawn(name, '#fff', 26, 22, 2)}<text x="58" y="32" font-family="Noto Sans CJK SC" font-weight="700" font-size="27" fill="${colour}">${title}</text>`, [176, 44], { scale: 2, colours: 48 })
}

// What records of the demo town show: its areas, member levels and groups
const ground = (colour) => `${rect(0, 0, 400, 400, colour)}${times(5, (row) => times(5, (column) => rect(column * 84 - 8, row * 84 - 8, 70, 70, '#fff8ee', 8) + rect(column * 84 + 2, row * 84 + 2, 24, 50, '#f3d8bf', 4) + rect(column * 84 + 30, row * 84 + 2, 24, 22, '#f8e3cc', 4)))}`
/**
 * The ways begin at x -20 and end at 420, outside the canvas of 400, so the river runs off both
 * sides without showing an end.
 */
const river = (way) => line(way, '#a9d8e6', 46)
for (const [at, [tone, way]] of [['orange', 'M-20 330Q200 250 420 350'], ['teal', 'M-20 60Q220 160 420 60'], ['violet', 'M-20 120Q180 260 420 180']].entries()) {
  // The layers go from the ground up: blocks, river, area, pin. Doubled in size and moved by (108,
  // 98), the pin's tip at (46, 90) lands on (200, 278), inside the outline. A white dot takes the
  // place of the letter here.
  await draw(`demo/area-0${at + 1}.webp`, `${ground('#ecd6c0')}${river(way)}${path('M70 90L300 60L345 220L260 340L90 310Z', tones[tone][1], `fill-opacity=".2" stroke="${tones[tone][1]}" stroke-width="9" stroke-linejoin="round"`)}${group(108, 98, pin(circle(46, 37, 15, '#fff'), tone), { scale: 2 })}`, [400, 400])
}
/**
 * A symbol 56 units wide has a half diagonal of about 40, so it stays within the pale disc of
 * radius 42. Unlike tile(), this leaves the corners square.
 */
const badge = (name, tone) => `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${tones[tone][0]}"/><stop offset="1" stop-color="${tones[tone][1]}"/></linearGradient></defs>${rect(0, 0, 120, 120, 'url(#g)')}${circle(60, 60, 42, '#fff', 'opacity=".16"')}${drawn(name, '#fff', 56, 60)}`
// The position in the list gives the number in the file name, here and for the groups below. A
// changed order therefore gives existing records another picture.
for (const [at, [name, tone]] of [['user-round', 'teal'], ['medal', 'slate'], ['crown', 'amber'], ['gem', 'violet']].entries()) await draw(`demo/level-0${at + 1}.webp`, badge(name, tone), [120, 120], { scale: 2 })
for (const [at, [name, tone]] of [['sprout', 'green'], ['graduation-cap', 'blue'], ['briefcase-business', 'cyan'], ['house', 'orange'], ['building-complex', 'violet']].entries()) await draw(`demo/group-0${at + 1}.webp`, badge(name, tone), [120, 120], { scale: 2 })
// Comes after the last awaited drawing, so that nothing is still being drawn when the kit closes.
await close()
