/*
 * Checks the parser from single spans up to whole answers: inline signs, block kinds, nesting,
 * growing text and the plain copy. One sample text serves several tests, one of which picks its
 * blocks by index, so a block inserted into it shifts those numbers.
 */
import { expect, test } from 'vitest';
import { parseMarkdown, parseSpans, soFar } from './parseMarkdown';
import { plainText } from './plainText';

test.each([
  ['bold and italic', '销量 **56** 件，*略降*', ['销量 ', '**56', ' 件，', '/略降']],
  ['struck, and bold and italic at once', '~~¥69~~ ***¥59***', ['~~¥69', ' ', '**/¥59']],
  ['a link within bold', '**看[日报](https://a.cn/x)**', ['**看', '**日报→https://a.cn/x']],
  [
    'a bare address ends before the sentence does',
    '见 https://a.cn/b。好',
    ['见 ', 'https://a.cn/b→https://a.cn/b', '。好'],
  ],
  [
    'what would start something else is only text',
    '[点我](javascript:alert(1)) [打](tel:110)',
    ['点我 打'],
  ],
  ['pictures aren’t loaded', '![图](https://a.cn/x.png)', ['图']],
  ['markup of web pages is text', '<b onclick="x()">大</b>', ['<b onclick="x()">大</b>']],
  ['style codes keep their signs', 'A_12_B 3*5=15 \\*\\*', ['A_12_B 3*5=15 **']],
  ['code keeps all signs', '用 `a**b**`', ['用 ', '`a**b**']],
  ['signs whose second half hasn’t come', '共 **12', ['共 **12']],
])('%s', (_reason, text, expected) => {
  const spans = parseSpans(text).map(({ bold, italic, struck, code, link, ...span }) =>
    [struck && '~~', bold && '**', italic && '/', code && '`', span.text, link && `→${link}`]
      .filter(Boolean)
      .join(''),
  );
  expect(spans).toEqual(expected);
});

const TEXT = `# 本周

共 **3** 单
还不错

- 衬衫
  - 白色
1. 补货

> 注意
> 库存

| 货品 | 件数 |
|---|--:|
| 衬衫 \\| 白 | 5 |

---

\`\`\`js
a | b
\`\`\`
完`;

test('an answer is read in blocks', () => {
  const kinds = parseMarkdown(TEXT).map((block) => block.kind);
  expect(kinds).toEqual([
    'heading',
    'paragraph',
    'item',
    'item',
    'item',
    'quote',
    'table',
    'rule',
    'code',
    'paragraph',
  ]);
  // Two spaces of indentation make one level.
  expect(parseMarkdown(TEXT)[3]).toMatchObject({ depth: 1, marker: '•' });
  // The escaped bar stays inside its cell, and --: in the divider makes the second column
  // right-aligned.
  expect(parseMarkdown(TEXT)[6]).toMatchObject({
    head: [[{ text: '货品' }], [{ text: '件数' }]],
    rows: [[[{ text: '衬衫 | 白' }], [{ text: '5' }]]],
    isRight: [false, true],
  });
  expect(parseMarkdown(TEXT)[8]).toMatchObject({ text: 'a | b' });
});

// The whole run of signs is stripped in one go; a call for each sign would nest 5000 deep.
test('quotes within quotes are one, however many there are', () => {
  expect(parseMarkdown(`${'>'.repeat(5000)} 注意`)).toMatchObject([
    { kind: 'quote', blocks: [{ kind: 'paragraph', spans: [{ text: '注意' }] }] },
  ]);
});

// Compares each beginning of the text with the one a letter longer. The last two blocks may still
// change, so just those before them are held equal.
test('while a text grows, its finished blocks stay as they are', () => {
  for (let length = 1; length < TEXT.length; length += 1) {
    const grown = parseMarkdown(TEXT.slice(0, length + 1));
    const before = parseMarkdown(TEXT.slice(0, length));
    // A line of a table is a paragraph until its second line comes.
    expect(grown.slice(0, Math.max(0, before.length - 2))).toEqual(
      before.slice(0, Math.max(0, before.length - 2)),
    );
  }
});

test.each([
  ['销售额 **¥1', '销售额 **¥1**'],
  ['销售额 **', '销售额 '],
  ['销售额 **¥12*', '销售额 **¥12**'],
  ['**¥12** 元', '**¥12** 元'],
])('“%s” reads like “%s” while it grows', (text, expected) => {
  expect(soFar(text)).toBe(expected);
});

test('code within a list is code', () => {
  const blocks = parseMarkdown('1. 设置\n   ```\n   a\n     b\n   ```\n2. 完');
  expect(blocks.map(({ kind }) => kind)).toEqual(['item', 'code', 'item']);
  // The fence stands three spaces in, so three are taken off each line and two remain before b.
  expect(blocks[1]).toEqual({ kind: 'code', text: 'a\n  b' });
});

// In the copy the rule vanishes, cells are parted by tabs, and a link leaves just its label.
test('what is copied reads as it does on the page', () => {
  expect(plainText(`${TEXT}\n[活动](https://a.cn/x)`)).toBe(`本周

共 3 单
还不错

• 衬衫
  • 白色
1. 补货

注意
库存

货品\t件数
衬衫 | 白\t5

a | b

完
活动`);
});
