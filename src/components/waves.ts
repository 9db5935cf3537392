import type { Directive } from 'vue'
import './waves.css'

interface Waves { ele?: HTMLElement; type?: 'hit' | 'center'; color?: string }

/** `v-waves`: a click draws a ripple inside the element. */
export const vWaves: Directive<HTMLElement, Waves | undefined> = {
  mounted(element, binding) {
    element.addEventListener('click', (event) => ripple({ ele: element, type: 'hit', color: 'rgba(0, 0, 0, 0.15)', ...binding.value }, event))
  },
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
  wave.className = 'waves-ripple'
  const size = wave.offsetWidth
  wave.style.top = `${(type === 'center' ? box.height : 2 * (event.clientY - box.top)) / 2 - size / 2}px`
  wave.style.left = `${(type === 'center' ? box.width : 2 * (event.clientX - box.left)) / 2 - size / 2}px`
  wave.style.backgroundColor = color!
  wave.className = 'waves-ripple z-active'
}
