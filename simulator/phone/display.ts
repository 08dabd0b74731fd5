import { renderSVG } from 'uqr'

/** A screen of the native part, which covers the app. */
export interface NativeScreen {
  title: string
  amount: string
  /** Shown as a QR code. */
  code?: string
  button: string
}

/** Shows a screen until its button is pressed (true) or the time is over (false). */
export type Display = (screen: NativeScreen, ms: number) => Promise<boolean>

export const add = (parent: Element, tag: string, style: string, textContent = '') =>
  parent.appendChild(Object.assign(parent.ownerDocument.createElement(tag), { style, textContent }))

/** Draws native screens over the page. */
export const displayIn =
  (document: Document): Display =>
  ({ title, amount, code, button }, ms) =>
    new Promise((resolve) => {
      const cover = add(
        document.body,
        'div',
        'position:fixed;top:0;left:0;z-index:20000;display:flex;flex-direction:column;align-items:center;' +
          'justify-content:center;width:100%;height:100%;background:#1d2433;color:#fff;font-size:18px',
      )
      const close = (isPressed: boolean) => {
        cover.remove()
        resolve(isPressed)
      }
      add(cover, 'div', '', title)
      add(cover, 'b', 'margin:12px;font-size:40px', `¥${amount}`)
      if (code) add(cover, 'div', 'width:200px').innerHTML = renderSVG(code)
      const key = add(cover, 'button', 'margin:24px;padding:12px 48px;border:1px solid;border-radius:24px', button)
      key.addEventListener('click', () => close(true))
      setTimeout(() => close(false), ms)
    })
