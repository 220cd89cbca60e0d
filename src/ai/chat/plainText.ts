import { type Block, parseMarkdown, type Span } from './parseMarkdown';

const textOf = (spans: readonly Span[]) => spans.map(({ text }) => text).join('');

function linesOf(block: Block): string {
  switch (block.kind) {
    case 'rule':
      return '';
    case 'code':
      return block.text;
    case 'quote':
      return joined(block.blocks);
    case 'table':
      return [block.head, ...block.rows].map((cells) => cells.map(textOf).join('\t')).join('\n');
    case 'item':
      return `${'  '.repeat(block.depth)}${block.marker} ${textOf(block.spans)}`;
    default:
      return textOf(block.spans);
  }
}

/** Items of a list stand close together, everything else apart. */
const joined = (blocks: readonly Block[]) =>
  blocks
    .filter(({ kind }) => kind !== 'rule')
    .map((block, index, shown) => {
      const isNext = block.kind === 'item' && shown[index - 1]?.kind === 'item';
      return (index ? (isNext ? '\n' : '\n\n') : '') + linesOf(block);
    })
    .join('');

/** An answer as it reads on the page, to be pasted where nobody knows its signs. */
export const plainText = (markdown: string) => joined(parseMarkdown(markdown));
