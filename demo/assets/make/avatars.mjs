// Forty faces for the demo town. The first twenty are people, since riders and staff use them; later ones show what members like instead.
import { circle, close, dice, draw, ellipse, group, line, path, rect, times } from './kit.mjs'

/**
 * Eight grounds, picked by the face's number modulo eight, so a run of eight neighbouring faces
 * shows eight different colours.
 */
const grounds = ['#ffe0c2', '#d5ead9', '#d9e4f5', '#fbd9d5', '#ece0f4', '#fdebb3', '#cfe8ea', '#f3ddcb']
/**
 * Each pair is the face's own tone and a darker one, which person() uses for the neck and the line
 * of the nose.
 */
const skins = [['#f8d3b2', '#eab78f'], ['#f3c59d', '#dfa678'], ['#fadfc7', '#efc3a2'], ['#e5b086', '#cb9063']]
/**
 * The last entry stands apart: the random pick takes the first five, and person() reaches the
 * sixth by its index. A new colour has to go in before it, with the slice and the index in
 * person() moved along.
 */
const hairs = ['#2d2326', '#3d2a24', '#4a3128', '#241f2b', '#5f3d2b', '#8a8790']
/**
 * Person() steps through these by five, and since five and eight share no factor, eight faces in a
 * row wear eight different shirts. The cap takes (at + 3) % 8 from the same list, which can't hit
 * the shirt's own index: the two would meet only if 4 × at left 3 after division by eight.
 * Changing the length of the list breaks that promise and the fixed 8 in person().
 */
const shirts = ['#e5571c', '#2f7f78', '#3a5f9a', '#c9405a', '#f2a33a', '#6a5aa8', '#4d8a4b', '#3c3f4f', '#f4efe8']

/** Each gives what lies behind the head and what lies on it. */
const women = [
  (hair) => [path('M104 182C96 66 304 66 296 182C306 260 312 300 296 322H104C88 300 94 260 104 182z', hair), path('M116 190C110 104 156 80 204 82C262 84 292 120 284 190C270 160 246 136 214 122C190 150 146 164 126 166z', hair)],
  (hair) => [path('M108 186C100 74 300 74 292 186C300 236 290 258 268 262H132C110 258 100 236 108 186z', hair), path('M112 198C96 56 304 56 288 198C282 168 274 158 266 150H134C126 158 118 168 112 198z', hair)],
  (hair) => [circle(200, 74, 36, hair) + path('M116 196C108 78 292 78 284 196z', hair), path('M113 192C102 56 298 56 287 192C274 152 246 134 200 134S126 152 113 192z', hair)],
  (hair) => [path('M268 116C330 110 344 190 322 262C306 286 290 262 292 232C296 190 290 160 268 150z', hair) + path('M116 196C108 78 292 78 284 196z', hair), path('M113 190C102 56 298 52 287 188C278 158 264 142 238 130C202 152 152 154 128 158z', hair)],
  (hair) => [times(13, (at) => circle(200 + 100 * Math.cos(Math.PI * (0.86 + at * 0.107)), 186 + 96 * Math.sin(Math.PI * (0.86 + at * 0.107)), 34, hair)) + circle(112, 222, 34, hair) + circle(288, 222, 34, hair) + circle(200, 150, 92, hair), times(7, (at) => circle(132 + at * 23, 122 - 12 * Math.sin((at * Math.PI) / 6), 23, hair))],
]
/**
 * Short hair has nothing behind the head, so the first part is empty and stays there to keep the
 * same pair shape as the women's styles. The curls of the last style sit on half a sine wave: they
 * start at y 122, rise to 88 at the fifth one and come down again.
 */
const men = [
  (hair) => ['', path('M118 178C104 84 160 64 214 70C278 70 294 110 282 178C276 158 270 146 262 136C220 146 170 138 142 124C130 140 124 156 118 178z', hair)],
  (hair) => ['', path('M120 170C116 96 150 76 200 76S284 96 280 170C272 146 264 130 254 122H146C136 130 128 146 120 170z', hair)],
  (hair) => ['', path('M116 182C100 90 140 54 206 62C280 54 304 110 284 182C280 160 272 148 264 142C240 148 224 140 216 128C204 144 168 150 140 142C128 152 120 164 116 182z', hair)],
  (hair) => ['', path('M118 176C110 100 148 72 200 72S290 100 282 176C276 150 266 128 240 118C214 110 168 108 150 126C132 140 124 156 118 176z', hair) + times(6, (at) => path(`M${136 + at * 23} 96l13 -34l12 32z`, hair))],
  (hair) => ['', times(9, (at) => circle(124 + at * 19, 122 - 34 * Math.sin((at * Math.PI) / 8), 22, hair)) + path('M126 140C140 84 260 84 274 140C250 122 150 122 126 140z', hair)],
]
/**
 * The peak is painted after the dome, then a thin black band at 16% darkens its upper edge, and
 * the white badge comes last.
 */
const cap = (colour) => path('M112 148C108 74 292 74 288 148z', colour) + path('M104 144Q200 120 296 144Q322 152 330 168Q200 138 104 166z', colour) + path('M104 144Q200 120 296 144L300 152Q200 130 104 156z', '#000', 'opacity=".16"') + circle(200, 104, 15, '#fff', 'opacity=".9"')
/**
 * The lenses are centred on the x of the eyes, 165 and 235, and filled at 22%, so the eyes painted
 * before them still show through.
 */
const glasses = `${circle(165, 196, 24, '#fff', 'fill-opacity=".22" stroke="#3a3440" stroke-width="6"')}${circle(235, 196, 24, '#fff', 'fill-opacity=".22" stroke="#3a3440" stroke-width="6"')}${line('M189 192Q200 186 211 192M141 190L122 184M259 190L278 184', '#3a3440', 6)}`

/**
 * Builds one face as SVG text on a 400 by 400 field. Skin and hair colour come from dice seeded by
 * the number, while ground, style, shirt, mouth, cap and glasses follow from remainders of the
 * number, so a face comes out the same on each run and doesn't depend on the others.
 */
function person(at, isWoman) {
  const d = dice(at * 31 + 7)
  const [skin, shade] = d.of(skins)
  // Grey goes to men whose number leaves 5 after division by nine. With the numbers as they are
  // split below, that means faces 5 and 14.
  const hair = !isWoman && at % 9 === 5 ? hairs[5] : d.of(hairs.slice(0, 5))
  const styles = isWoman ? women : men
  // Both lists hold five styles, so the remainder picks by position. Face 12, a man, gets 12 % 5 =
  // 2, the third style.
  const [behind, front] = styles[at % styles.length](hair)
  const shirt = shirts[(at * 5) % shirts.length]
  // This gives caps to 1, 19, 25, 31 and 37; the numbers 7 and 13 would match too, but they are
  // women.
  const withCap = !isWoman && at % 6 === 1
  // The three mouths are a plain smile, an open one with teeth and a slightly crooked one, taken
  // in turn by the number.
  const mouth = [line('M176 242Q200 262 224 242', '#b5523c', 7), path('M172 238Q200 246 228 238Q222 268 200 268T172 238z', '#fff', 'stroke="#b5523c" stroke-width="5" stroke-linejoin="round"'), line('M182 246Q202 254 220 242', '#b5523c', 7)][at % 3]
  // SVG paints later shapes over earlier ones, so the order runs from back to front: ground, back
  // hair, shirt, collar, neck, ears, face, front hair or cap, eyes, brows, nose, mouth, cheeks and
  // glasses. A cap replaces both parts of the hairstyle with a short fringe at the temples, as
  // tall hair would stick out above it, and the brows move down by about six to clear the peak.
  return `${rect(0, 0, 400, 400, grounds[at % grounds.length])}${withCap ? '' : behind}
    ${path('M56 400C60 322 130 300 200 300S340 322 344 400z', shirt)}${at % 3 ? path('M158 300Q200 348 242 300L232 292H168z', '#fff', 'opacity=".85"') : path('M150 304L200 356L250 304L236 296H164z', '#000', 'opacity=".14"')}
    ${rect(170, 236, 60, 78, shade, 28)}${circle(116, 200, 17, skin)}${circle(284, 200, 17, skin)}
    ${path('M118 176C116 90 284 90 282 176C286 250 250 290 200 290S114 250 118 176z', skin)}${front && !withCap ? front : ''}${withCap ? path('M116 190C114 160 122 140 136 132H264C278 140 286 160 284 190L276 160H124z', hair) + cap(shirts[(at + 3) % 8]) : ''}
    ${ellipse(165, 198, 8, 10, '#2d2326')}${ellipse(235, 198, 8, 10, '#2d2326')}${circle(168, 194, 3, '#fff')}${circle(238, 194, 3, '#fff')}
    ${line(`M150 ${withCap ? 180 : 174}Q164 ${withCap ? 173 : 166} 180 ${withCap ? 179 : 173}M220 ${withCap ? 179 : 173}Q236 ${withCap ? 173 : 166} 250 ${withCap ? 180 : 174}`, hair, isWoman ? 5 : 8)}
    ${line('M200 206Q206 220 196 223', shade, 6)}${mouth}${isWoman ? ellipse(144, 228, 15, 9, '#f2907a', 'opacity=".5"') + ellipse(256, 228, 15, 9, '#f2907a', 'opacity=".5"') : ''}${at % 4 === 2 ? glasses : ''}`
}

/**
 * The ears are painted before the head, whose ellipse then hides their lower edge. The fur colour
 * serves body and head, and the dark one the stripes, mouth and whiskers.
 */
const cat = (fur, dark, ground) => `${rect(0, 0, 400, 400, ground)}${path('M92 400C92 320 150 290 200 290S308 320 308 400z', fur)}${path('M96 190L92 72L168 118zM304 190L308 72L232 118z', fur)}${path('M110 150L108 100L146 124zM290 150L292 100L254 124z', '#f7b3a8')}${ellipse(200, 206, 118, 100, fur)}${line('M200 112V146M172 118L178 146M228 118L222 146', dark, 10)}${[152, 248].map((x) => ellipse(x, 200, 17, 21, '#f5c33b') + ellipse(x, 200, 7, 18, '#2a2226')).join('')}${ellipse(200, 244, 44, 30, '#fff', 'opacity=".85"')}${path('M188 228H212L200 241z', '#e5776a')}${line('M200 241Q198 256 182 254M200 241Q202 256 218 254', dark, 5)}${line('M126 236L70 226M126 248L72 256M274 236L330 226M274 248L328 256', dark, 4)}`
/**
 * Unlike the cat's, these ears come after the head, so they hang over its sides. The muzzle goes
 * on before the nose and mouth, and the tongue is last.
 */
const dog = (fur, ear, ground) => `${rect(0, 0, 400, 400, ground)}${path('M96 400C96 324 150 296 200 296S304 324 304 400z', fur)}${ellipse(200, 196, 106, 108, fur)}${path('M116 106C60 96 48 190 76 244C96 262 116 226 120 184zM284 106C340 96 352 190 324 244C304 262 284 226 280 184z', ear)}${ellipse(200, 246, 58, 46, '#fff8ee')}${circle(156, 186, 12, '#2a2226')}${circle(244, 186, 12, '#2a2226')}${circle(160, 181, 4, '#fff')}${circle(248, 181, 4, '#fff')}${ellipse(200, 224, 21, 15, '#2a2226')}${line('M200 238V252Q196 268 178 264M200 252Q204 268 222 264', '#2a2226', 6)}${path('M188 264H212V284a12 12 0 0 1 -24 0z', '#ee7a7a')}`
/**
 * Keyed by the face's number: an entry here takes the place of the person with that number. The
 * keys stay above 20, so the first twenty remain people.
 */
const liked = {
  21: cat('#f0a24e', '#b5672a', '#d9e8ea'), 24: dog('#f6d9ae', '#b9793d', '#cfe6d4'), 28: cat('#8a8790', '#4f4c57', '#fbe0c8'), 33: dog('#fffaf2', '#6a4a3a', '#f9d6cf'),
  26: `${rect(0, 0, 400, 400, '#f7a15c')}${circle(276, 130, 56, '#ffe08a')}${path('M0 300L120 130L210 260L282 170L400 320V400H0z', '#8a4a5c')}${path('M120 130L88 176L112 188L130 170L148 190L162 190z', '#fff3e2')}${path('M0 330Q110 270 210 330T400 320V400H0z', '#4f2f4a')}`,
  30: `${rect(0, 0, 400, 400, '#9ed4e6')}${circle(90, 96, 42, '#fff4c2')}${rect(0, 214, 400, 190, '#3f9ab8')}${times(5, (at) => line(`M${20 + at * 84} ${256 + (at % 2) * 44}q18 -13 36 0t36 0`, '#d3eef5', 8))}${path('M120 214H300L268 262H152z', '#e5571c')}${line('M206 214V82', '#7a4a30', 8)}${path('M214 92L296 198H214zM198 110L134 198H198z', '#fff')}`,
  36: `${rect(0, 0, 400, 400, '#e6dcf2')}${times(9, (at) => group(200, 186, ellipse(0, -86, 34, 56, at % 2 ? '#f2849a' : '#f7a6b5'), { turn: at * 40 }))}${circle(200, 186, 42, '#ffc23d')}${line('M200 300V400', '#4f9a57', 14)}${path('M200 372C160 372 140 346 134 318C172 318 196 336 200 372z', '#62b06a')}`,
  39: `${rect(0, 0, 400, 400, '#242a4a')}${times(22, (at) => circle((at * 137) % 400, (at * 89) % 400, 2 + (at % 3), '#fff', 'opacity=".8"'))}${path('M96 400C100 330 150 306 200 306S300 330 304 400z', '#eef1f7')}${circle(200, 186, 122, '#eef1f7')}${ellipse(200, 190, 88, 78, '#33406e')}${ellipse(168, 162, 30, 20, '#7f93cf', 'transform="rotate(-24 168 162)"')}${circle(78, 190, 18, '#e5571c')}${circle(322, 190, 18, '#e5571c')}`,
}
/**
 * The women among the first twenty are listed by hand; the rest of those twenty are drawn as men.
 */
const women20 = [3, 4, 7, 10, 13, 16, 18]

// Numbers start at 1 and are padded to two digits, giving avatar-01 to avatar-40. Other scripts
// here read avatar-03 by name, so renumbering changes their pictures too.
for (let at = 1; at <= 40; at++) {
  // Above twenty a simple pattern takes over: two women, then one man, with men at 22, 25, 28 and
  // so on. For numbers found in liked the answer has no effect.
  const isWoman = at <= 20 ? women20.includes(at) : at % 3 !== 1
  // The person is built only where liked has no entry, because ?? leaves its right side alone
  // otherwise.
  await draw(`demo/avatar-${String(at).padStart(2, '0')}.webp`, liked[at] ?? person(at, isWoman), [400, 400], { quality: 0.76 })
}
// The browser that kit.mjs starts on import would keep the process running if it were left open.
await close()
