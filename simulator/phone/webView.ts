import { add } from './display.ts'

export interface WebView {
  /** Steps back in the page's history, and closes the view when there is none. */
  back(): void
}

export type OpenWebView = (address: string, title: string, onClose: () => void) => WebView

const MARK = 'data-web-view'
const BUTTON = 'width:56px;height:44px;font-size:15px;color:#1d2433'

export const isWebView = (window: Window) => !!window.frameElement?.hasAttribute(MARK)

/** Draws the native part's in-app web view over the page: a title bar, and a frame for a packaged page. */
export const webViewIn =
  (document: Document): OpenWebView =>
  (address, title, onClose) => {
    const cover = add(
      document.body,
      'div',
      'position:fixed;top:0;left:0;z-index:15000;display:flex;flex-direction:column;width:100%;height:100%;background:#fff',
    )
    const bar = add(cover, 'div', 'display:flex;flex:none;align-items:center;border-bottom:1px solid #e8ebf0')
    add(bar, 'button', BUTTON, '返回').addEventListener('click', back)
    add(bar, 'b', 'flex:1;font-size:17px;text-align:center', title)
    add(bar, 'button', BUTTON, '关闭').addEventListener('click', close)
    const frame = Object.assign(document.createElement('iframe'), { title, src: `/${address}` })
    frame.setAttribute('style', 'flex:1;width:100%;min-height:0;border:0')
    frame.setAttribute(MARK, '')
    cover.appendChild(frame)

    function close(): void {
      cover.remove()
      onClose()
    }

    // A frame shares its history with the page around it, so a step too many would leave the simulator. The steps
    // are taken one by one, and the frame's first entry is known by having no state.
    let steps = Promise.resolve()
    function back(): void {
      steps = steps.then(() => {
        const page = frame.contentWindow
        if (!page) return
        if (!page.history.state) return close()
        return new Promise((done) => {
          page.addEventListener('popstate', () => done(), { once: true })
          page.history.back()
        })
      })
    }

    return { back }
  }
