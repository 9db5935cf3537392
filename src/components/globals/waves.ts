/*
 * Draws a ripple in an element when it is clicked. The directive keeps the latest options of each
 * element in a weak map, and the one shared click handler looks them up and lays them over the
 * defaults. The ripple is a single span per element, made on the first click and reused
 * afterwards.
 */
import type { Directive } from 'vue'
import './waves.css'

interface Waves {
  ele?: HTMLElement
  type?: 'hit' | 'center'
  color?: string
}

const bindings = new WeakMap<HTMLElement, Waves | undefined>()

/** `v-waves`: a click draws a ripple inside the element. */
export const vWaves: Directive<HTMLElement, Waves | undefined> = {
  mounted(element, { value }) {
    bindings.set(element, value)
    element.addEventListener('click', draw)
  },
  updated: (element, { value }) => void bindings.set(element, value),
  unmounted: (element) => element.removeEventListener('click', draw),
}

function draw(event: MouseEvent) {
  const element = event.currentTarget as HTMLElement
  ripple({ ele: element, type: 'hit', color: 'rgba(0, 0, 0, 0.15)', ...bindings.get(element) }, event)
}

function ripple({ ele: target, type, color }: Waves, event: MouseEvent) {
  if (!target) return
  Object.assign(target.style, { position: 'relative', overflow: 'hidden' })
  const box = target.getBoundingClientRect()
  let wave = target.querySelector<HTMLElement>('.waves-ripple')
  if (!wave) {
    wave = document.createElement('span')
    wave.style.height = wave.style.width = `${Math.max(box.width, box.height)}px`
    target.append(wave)
  }
  // Takes z-active off. Reading offsetWidth makes the browser apply that before the class returns,
  // so styles tied to it start afresh on each click.
  wave.className = 'waves-ripple'
  const size = wave.offsetWidth
  // Centres the wave on the click or the element. With a box 100 high, a wave of 200 and a click
  // 30 below the top, "hit" gives 30 - 100 = -70px and "center" 50 - 100 = -50px.
  wave.style.top = `${(type === 'center' ? box.height : 2 * (event.clientY - box.top)) / 2 - size / 2}px`
  wave.style.left = `${(type === 'center' ? box.width : 2 * (event.clientX - box.left)) / 2 - size / 2}px`
  wave.style.backgroundColor = color!
  wave.className = 'waves-ripple z-active'
}
