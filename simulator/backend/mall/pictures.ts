/**
 * Draws the goods of the mall as SVG. Each entry of DRAWINGS takes a color and returns shapes for
 * a square of 300, and `picture` puts them on a tinted ground with a shadow below. In a wider
 * picture the square is moved to the middle: a width of 450 shifts it by 75. Later shapes cover
 * earlier ones, so their order within a drawing matters.
 */
const INK = '#2b3245'
/**
 * A pattern of 17 by 17 units, with x and y at its top left corner. The evenodd rule turns the
 * inner squares into holes; without it the three corner marks would be solid.
 */
const code = (x: number, y: number, scale: number) =>
  `<path transform="translate(${x} ${y}) scale(${scale})" fill="${INK}" fill-rule="evenodd" d="M0 0h7v7H0zM1 1v5h5V1zM2 2h3v3H2zM10 0h7v7h-7zM11 1v5h5V1zM12 2h3v3h-3zM0 10h7v7H0zM1 11v5h5v-5zM2 12h3v3H2zM8 1h1v4H8zM1 8h4v1H1zM8 7h2v3H8zM11 8h5v1h-5zM10 10h3v2h-3zM15 10h2v4h-2zM8 13h2v4H8zM11 14h3v3h-3zM16 16h1v1h-1z"/>`
/**
 * Here x and y mark the left end of the top ellipse, which reaches 17 above y.
 */
const roll = (x: number, y: number, color: string) =>
  `<g transform="translate(${x} ${y})"><path fill="#fff" d="M0 0v78a46 17 0 0 0 92 0V0z"/><path fill="${color}" d="M0 26a46 17 0 0 0 92 0v30a46 17 0 0 1-92 0z"/><ellipse cx="46" rx="46" ry="17" fill="#f1f3f7"/><ellipse cx="46" rx="13" ry="5" fill="#a9b0bf"/></g>`

/** Drawn on a square of 300. */
const DRAWINGS = {
  // One roll stands behind two others. It has to be drawn first, as the front ones cover its lower
  // end.
  roll: (color: string) => roll(104, 72, color) + roll(54, 146, color) + roll(154, 146, color),
  // The scale fits the pattern into the white field: 17 × 4.35 is about 74, which leaves 9 on each
  // side of the 92.
  card: (color: string) =>
    `<rect x="84" y="48" width="132" height="184" rx="10" fill="${color}"/><rect x="104" y="94" width="92" height="92" rx="6" fill="#fff"/>${code(113, 103, 4.35)}<path stroke="#fff" stroke-width="9" stroke-linecap="round" d="M118 72h64M130 208h40"/><rect x="68" y="228" width="164" height="14" rx="5" fill="${INK}"/>`,
  // The strokes of length 0.1 show as round dots, since their round caps are 11 wide.
  speaker: (color: string) =>
    `<rect x="72" y="62" width="156" height="178" rx="28" fill="${color}"/><circle cx="150" cy="140" r="52" fill="#fff"/><circle cx="150" cy="140" r="36" fill="${INK}"/><circle cx="150" cy="140" r="13" fill="#a9b0bf"/><path stroke="#fff" stroke-width="11" stroke-linecap="round" d="M124 216h.1M150 216h.1M176 216h.1"/>`,
  // The paper ends at 162, and the colored slot from 158 to 167 is drawn over that edge, so the
  // paper seems to come out of it.
  printer: (color: string) =>
    `<rect x="62" y="128" width="176" height="112" rx="20" fill="${INK}"/><path fill="#fff" d="M98 62l13 8 13-8 13 8 13-8 13 8 13-8 13 8 13-8v100H98z"/><path stroke="#a9b0bf" stroke-width="6" stroke-linecap="round" d="M116 94h68M116 114h68M116 134h40"/><rect x="84" y="158" width="132" height="9" rx="4" fill="${color}"/><circle cx="206" cy="210" r="10" fill="${color}"/>`,
  scanner: (color: string) =>
    `<path fill="#fff" d="M88 92h124l22 132a14 14 0 0 1-14 16H80a14 14 0 0 1-14-16z"/><rect x="84" y="70" width="132" height="116" rx="20" fill="${INK}"/><path fill="none" stroke="${color}" stroke-width="7" stroke-linecap="round" d="M110 112V96h18M190 112V96h-18M110 144v16h18M190 144v16h-18M122 128h56"/><rect x="126" y="208" width="48" height="9" rx="4" fill="${color}"/>`,
  bag: (color: string) =>
    `<path fill="${color}" d="M82 104h136l14 136H68z"/><path fill="none" stroke="${INK}" stroke-width="8" stroke-linecap="round" d="M118 126V92a32 32 0 0 1 64 0v34"/><path fill="none" stroke="#fff" stroke-width="8" stroke-linecap="round" d="M122 180q28 28 56 0"/>`,
  // Only the seal takes the color. It comes last because it lies over the corner of the sheet.
  contract: (color: string) =>
    `<rect x="80" y="54" width="140" height="186" rx="10" fill="#fff"/><path stroke="${INK}" stroke-width="9" stroke-linecap="round" d="M120 86h60"/><path stroke="#c9ced9" stroke-width="6" stroke-linecap="round" d="M102 116h96M102 138h96M102 160h56"/><circle cx="196" cy="206" r="36" fill="${color}"/><path fill="none" stroke="#fff" stroke-width="8" stroke-linecap="round" stroke-linejoin="round" d="M180 206l12 12 21-23"/>`,
}
/**
 * Taken from the keys, so a new drawing can be used in the goods rows at once, and a misspelt one
 * does not compile.
 */
export type Drawing = keyof typeof DRAWINGS

/**
 * Each pair is the color of the goods and the pale ground behind them.
 */
const COLORS = [
  ['#e5533d', '#fbe9e4'],
  ['#2f7de1', '#e3eefb'],
  ['#1f9d72', '#e0f3ea'],
  ['#f0a020', '#fbf0da'],
  ['#7a5cd6', '#ece7fa'],
] as const

/** A goods picture, 300 high. */
export function picture(drawing: Drawing, shade: number, width = 300): Response {
  // The shade may be any whole number from 0 up: 101 gives 101 % 5 = 1, the blue pair, and 104
  // gives the violet one.
  const [color, ground] = COLORS[shade % COLORS.length]!
  const goods = `<ellipse cx="150" cy="243" rx="104" ry="10" opacity=".08"/>${DRAWINGS[drawing](color)}`
  return new Response(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} 300" width="${width}" height="300"><path fill="${ground}" d="M0 0h${width}v300H0z"/><g transform="translate(${(width - 300) / 2})">${goods}</g></svg>`,
    { headers: { 'Content-Type': 'image/svg+xml' } },
  )
}
