/** The keyboard leaves half of a small screen: the field that is typed into stays in the half that can be seen. */
export function keepFieldInSight(): void {
  window.addEventListener('resize', () =>
    document.activeElement?.closest('.van-field')?.scrollIntoView({ block: 'nearest' }),
  )
}
