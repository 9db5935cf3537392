/**
 * Animates one digit between a front and a back face by setting data attributes and classes on the
 * given element. A flip writes both texts, adds the flipping and direction classes, and after the
 * duration removes them and makes the back text the new front. Flips requested while one is
 * running are dropped, not queued, so a caller has to ask again.
 */
interface FlipOptions {
  frontText?: number | string
  backText?: number | string
  duration?: number
}

/** One digit of the flip clock: two faces of which the back one comes forward. */
export class FlipDigit {
  isFlipping = false
  frontText: string
  backText: string
  readonly duration: number

  constructor(
    private readonly element: HTMLElement,
    { frontText = 0, backText = 1, duration = 600 }: FlipOptions = {},
  ) {
    this.duration = duration
    this.frontText = String(frontText)
    this.backText = String(backText)
    this.show()
  }

  flipDown(front: number | string, back: number | string) {
    this.flip('down', front, back)
  }
  flipUp(front: number | string, back: number | string) {
    this.flip('up', front, back)
  }

  private flip(direction: 'down' | 'up', front: number | string, back: number | string) {
    if (this.isFlipping) return
    this.isFlipping = true
    this.frontText = String(front)
    this.backText = String(back)
    this.show()
    this.element.classList.add('flipping', direction)
    setTimeout(() => {
      this.element.classList.remove('flipping', direction)
      this.isFlipping = false
      // After a flip from 3 to 4 both faces read 4.
      this.frontText = this.backText
      this.show()
    }, this.duration)
  }

  private show() {
    for (const [face, text] of [
      ['front', this.frontText],
      ['back', this.backText],
    ] as const) {
      const shown = this.element.querySelector<HTMLElement>(`.${face}`)
      if (shown) shown.dataset.digit = text
    }
  }
}
