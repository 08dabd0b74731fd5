/*
 * Pins down how XML answers become plain objects, and how the helpers asList and textOf smooth
 * over the shapes that result. The reader gives a single element as a value and repeated ones as
 * an array, so code that uses it can't rely on either form without those helpers. Malformed input
 * must throw, and a timing test holds the reader to twice the time of a bare parser.
 */
import { SaxesParser } from 'saxes'
import { expect, test } from 'vitest'
import { readXml } from '@/invoiceGateway/documents/xml'
import { asList } from '@/services/backend/asList'
import { textOf } from '@/ui/text'

const read = (inside: string) =>
  readXml(`<?xml version="1.0" encoding="utf-8"?><business>${inside}</business>`).business

// Attributes get the prefix _, text beside attributes goes to __text and sections to __cdata.
// Siblings of one name are gathered into an array even when another element stands between them.
// As ]]> can't occur inside a section, writers split it, and the pieces must be joined again.
// References are decoded once: &amp;amp; becomes &amp;, not a bare ampersand.
test.each([
  ['text stays text', '<returncode>0</returncode><dj> 1.50 </dj>', { returncode: '0', dj: ' 1.50 ' }],
  ['one record', '<list><group xh="1"><sl>0.13</sl></group></list>', { list: { group: { _xh: '1', sl: '0.13' } } }],
  ['several', '<group>a</group><x>b</x><group>c</group><group>d</group>', { group: ['a', 'c', 'd'], x: 'b' }],
  ['an attribute beside text', '<sl count="2">0.13</sl>', { sl: { _count: '2', __text: '0.13' } }],
  ['a section', '<spmc>\n <![CDATA[<b>甲 & 乙</b>]]>\n</spmc>', { spmc: { __cdata: '<b>甲 & 乙</b>' } }],
  ['an empty section', '<spmc><![CDATA[]]></spmc>', { spmc: { __cdata: '' } }],
  ['a section that was cut', '<m><![CDATA[a]]]]><![CDATA[>b]]></m>', { m: { __cdata: 'a]]>b' } }],
  ['a section that was cut otherwise', '<m><![CDATA[a]]]]>&gt;<![CDATA[b]]></m>', { m: { __cdata: 'a]]>b' } }],
  ['references', '<m>&lt;a&gt; &amp;amp; &#33590;&#x8336;</m>', { m: '<a> &amp; 茶茶' }],
  [
    'attributes of every kind',
    `<m a='1 > "0"' b = "&lt;" /><n c=""></n >`,
    { m: { _a: '1 > "0"', _b: '<' }, n: { _c: '' } },
  ],
  ['past comments', '<!-- <a> --><m>1<!-- & -->2</m><?x y?>', { m: '12' }],
  [
    'a laid-out answer',
    '\n  <spbm count="0">\n  </spbm>\n  <m>1</m>\n',
    { spbm: { _count: '0', __text: '\n  ' }, m: '1' },
  ],
  ['names that records have of their own', '<toString>1</toString><constructor/>', { toString: '1', constructor: '' }],
])('reads %s', (_what, inside, expected) => expect(read(inside)).toEqual(expected))

test('an element called __proto__ does no harm', () => {
  const record = read('<__proto__><polluted>1</polluted></__proto__><m>1</m>')
  // Assigned carelessly, this key would replace the record's prototype, and polluted would then be
  // found by inheritance. The element is left out instead.
  expect(Object.keys(record)).toEqual(['m'])
  expect(record.polluted).toBeUndefined()
})

// Broken nesting, unknown entities, bare ampersands, unquoted attributes, a second root and text
// after the root all throw rather than yield a partial record.
test.each([
  '',
  '网络错误',
  '<a>',
  '<a></b>',
  '<a>&nbsp;</a>',
  '<a>甲 & 乙</a>',
  '<a b=1/>',
  '<a b="&"/>',
  '<a/><b/>',
  '<a/>1',
])('refuses %j', (text) => expect(() => readXml(text)).toThrow())

test('lists and texts, however they came', () => {
  const group = { sl: '0.13' }
  // One group arrives as an object and is wrapped into a list of one; blank text, as left by a
  // laid-out empty list, counts as no entries.
  expect([undefined, null, '', '\n ', group, [group, group]].map((it) => asList(it).length)).toEqual([0, 0, 0, 0, 1, 2])
  const values = [undefined, null, {}, '茶', 7, { __cdata: '茶' }, { _xh: '1', __text: '茶' }]
  expect(values.map(textOf)).toEqual(['', '', '', '茶', '7', '茶', '茶'])
})

test('a list of 5,000 goods is read in little more than a bare parser takes', () => {
  const fields = 'spbm zxbm pid dj sl kysl ggxh jldw hsbz mrz yhzcbs lslbs zzstsgl'.split(' ')
  const row = (at: number) =>
    `<group xh="${at}"><spmc><![CDATA[商品 ${at}]]></spmc>${fields.map((name) => `<${name}>${at}</${name}>`).join('')}</group>`
  const text = `<business><spbm>${Array.from({ length: 5000 }, (_, at) => row(at)).join('')}</spbm></business>`
  const time = (run: () => unknown) => {
    const began = performance.now()
    run()
    return performance.now() - began
  }
  // Starting from Infinity lets the first round set both times. At least ten rounds run, and up to
  // a hundred while reading still takes over twice the bare time.
  let [bare, read] = [Infinity, Infinity]
  // The best of many rounds, since other tests keep the machine busy.
  for (let round = 0; round < 10 || (round < 100 && read > 2 * bare); round++) {
    bare = Math.min(
      bare,
      time(() => new SaxesParser({ position: false }).write(text).close()),
    )
    read = Math.min(
      read,
      time(() => readXml(text)),
    )
  }
  // Comparing with a parser on the same machine keeps the limit independent of its speed.
  expect(read).toBeLessThanOrEqual(2 * bare)
  expect(readXml(text).business.spbm.group[4999]).toMatchObject({ _xh: '4999', spmc: { __cdata: '商品 4999' } })
})
