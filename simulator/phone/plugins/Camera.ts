/*
 * Answers photo requests with a drawing made here, so no real camera or album is needed.
 */
import type { Plugin } from '../plugin.ts'

/**
 * The SVG is encoded because a bare # in a data URL, as in its fill colour, would start a fragment
 * and cut the picture off.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"><rect width="400" height="300" fill="#cbd2dd"/><text x="200" y="165" font-size="40" text-anchor="middle">照片</text></svg>',
)}`

/** The camera and the album always give the same picture. */
export const Camera: Plugin = () => ({
  takePhoto: ({ saveToGallery }) => ({ type: 0, webPath: PICTURE, saved: !!saveToGallery }),
  chooseFromGallery: () => ({ results: [{ type: 0, webPath: PICTURE, saved: false }] }),
})
