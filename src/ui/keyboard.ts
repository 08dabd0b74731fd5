/** The keyboard covers half of a small screen: scrolls the focused field into view. */
export function keepFieldInSight(): void {
  window.addEventListener('resize', () =>
    document.activeElement?.closest('.van-field')?.scrollIntoView({ block: 'nearest' }),
  )
}
