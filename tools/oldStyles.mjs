// Styles that the terminals' web views (Chromium 64, iOS 12) ignore, and that the build can't translate.
const UNKNOWN = [
  [/(?<![\w-])(row-|column-)?gap\s*:/, 'use margins, or grid-gap in a grid'],
  [/\baspect-ratio\s*:/, 'set a height or a padding'],
  [/(?<![\w.-])(min|max|clamp)\(/, 'use min-width and max-width'],
  [/\d[dsl]v(h|w|min|max)\b|\dcq\w+\b/, 'use % or vh'],
  [/(?<![\w-])(inset|(margin|padding|border|inset)-(inline|block)[\w-]*)\s*:/, 'name the sides'],
  [/(?<![\w-])(translate|scale|rotate)\s*:/, 'use transform'],
  [/:(is|where|has)\(|:focus-visible/, 'write the selectors out'],
  [/overflow(-[xy])?\s*:\s*clip|overflow-wrap\s*:\s*anywhere/, 'use hidden, or break-word'],
  [/color-mix\(|@container|@layer/, 'do without it'],
]

/**
 * A style sheet counts as one piece. Other files give one piece for each style block and each
 * double-quoted style attribute, bound ones included; a match fills only one of the two groups.
 */
const stylesOf = (file, text) =>
  file.endsWith('.css')
    ? [text]
    : [...text.matchAll(/<style[^>]*>([^]*?)<\/style>|\s:?style="([^"]*)"/g)].map(
        ([, sheet, inline]) => sheet ?? inline,
      )

export const checkStyles = (file, text) =>
  stylesOf(file, text).flatMap((styles) =>
    UNKNOWN.flatMap(([pattern, advice]) => {
      // Comments are cut out first, so a property named in one isn't reported. `exec` finds the
      // first hit only, so a pattern gives at most one message per piece: `gap: 8px` reports
      // "gap:", while `grid-gap: 8px` passes.
      const found = pattern.exec(styles.replace(/\/\*[^]*?\*\//g, ''))
      return found ? [`${file}: Chromium 64 doesn't know "${found[0]}"; ${advice}`] : []
    }),
  )
