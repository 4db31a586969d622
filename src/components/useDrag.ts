interface Finger {
  /** Where it is, within the element around the dragged one. */
  x: number
  y: number
  frame: { width: number; height: number }
}

/** Fingers tremble: less than this is a tap. */
const TREMBLE = 5
/** Some phones send the click of a release a moment later. */
const CLICK_FOLLOWS = 100

/** An element that a finger moves about. Put the answer on it with `v-bind`; a drag is no tap. */
export function useDrag(move: (finger: Finger) => void, release: (finger: Finger) => void) {
  let start: PointerEvent | undefined
  let dragged = false
  /** When the last drag has ended, until its click has come. */
  let released = 0

  function finger({ currentTarget, clientX, clientY }: PointerEvent): Finger {
    const frame = (currentTarget as HTMLElement).parentElement!.getBoundingClientRect()
    return { x: clientX - frame.left, y: clientY - frame.top, frame }
  }

  function end(event: PointerEvent) {
    if (start && dragged) {
      released = Date.now()
      release(finger(event))
    }
    start = undefined
  }

  return {
    style: { touchAction: 'none' },
    onPointerdown(event: PointerEvent) {
      if (!event.isPrimary) return
      start = event
      dragged = false
      // A quick mouse leaves the element between two moves.
      const element = event.currentTarget as HTMLElement
      element.setPointerCapture(event.pointerId)
    },
    onPointermove(event: PointerEvent) {
      if (!start || !event.isPrimary) return
      const way = Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY)
      if (!dragged && way < TREMBLE) return
      dragged = true
      move(finger(event))
    },
    onPointerup: end,
    onPointercancel: end,
    onClickCapture(event: MouseEvent) {
      if (Date.now() - released < CLICK_FOLLOWS) event.stopPropagation()
      released = 0
    },
  }
}
