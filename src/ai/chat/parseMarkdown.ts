/**
 * Reads Markdown into plain data for drawing: a list of blocks that hold spans of styled text,
 * further blocks or code. parseMarkdown walks the lines, and readBlock hands back a block together
 * with the line where the next one starts; quotes go through parseMarkdown again, and text outside
 * code goes through parseSpans, which calls itself for nested styles. Signs that match no pattern
 * stay as text instead of raising an error. soFar stands apart: a caller applies it to a growing
 * text before parsing.
 */
export interface Span {
  text: string;
  bold?: boolean;
  italic?: boolean;
  struck?: boolean;
  code?: boolean;
  /** Only of the web: an answer can start nothing else on the device. */
  link?: string;
}

export type Block =
  | { kind: 'heading'; level: number; spans: Span[] }
  | { kind: 'paragraph'; spans: Span[] }
  | { kind: 'item'; marker: string; depth: number; spans: Span[] }
  | { kind: 'quote'; blocks: Block[] }
  | { kind: 'code'; text: string }
  | { kind: 'rule' }
  | { kind: 'table'; head: Span[][]; rows: Span[][][]; isRight: boolean[] };

type Style = Omit<Span, 'text'>;

/**
 * Order matters twice. At one place the earlier pattern wins, so *** is tried before **; and
 * groups are counted across the joined whole, so \2 and the names given to a match's parts in
 * parseSpans depend on how many groups come before them.
 */
const INLINE = new RegExp(
  [
    /\\([\\`*_{}[\]()#+.!|<>~-])/,
    /(`+)(.+?)\2/,
    /(!?)\[([^\]]*)\]\(\s*<?([^\s()>]*(?:\([^\s()]*\)[^\s()>]*)*)>?[^)]*\)/,
    /\*\*\*(?=\S)(.+?)(?<=\S)\*\*\*/,
    /~~(?=\S)(.+?)(?<=\S)~~/,
    /\*\*(?=\S)(.+?)(?<=\S)\*\*/,
    /__(?=\S)(.+?)(?<=\S)__(?!\w)/,
    /(?<!\w)\*(?=[^\s*])((?:\\.|[^*\\])+?)(?<=\S)\*(?!\w)/,
    /(?<!\w)_(?=[^\s_])([^_]+?)(?<=\S)_(?!\w)/,
    /(https?:\/\/[^\s<>()（），。；、！？“”]+)/,
  ]
    .map(({ source }) => source)
    .join('|'),
  'gs',
);

const isOfWeb = (address: string) => /^https?:\/\//i.test(address);

/** Signs that form nothing stay as they are written. */
export function parseSpans(text: string, style: Style = {}): Span[] {
  const spans: Span[] = [];
  // Joins neighbours of the same style, so an escaped sign merges with the text around it, and
  // drops empty pieces.
  const add = (span: Span) => {
    const last = spans.at(-1);
    const isAlike =
      last &&
      last.link === span.link &&
      last.bold === span.bold &&
      last.italic === span.italic &&
      last.struck === span.struck &&
      last.code === span.code;
    if (isAlike) last.text += span.text;
    else if (span.text) spans.push({ ...span });
  };
  let done = 0;
  for (const match of text.matchAll(INLINE)) {
    add({ ...style, text: text.slice(done, match.index) });
    done = match.index + match[0].length;
    const [, escaped, , code, picture, label, address, ...styled] = match;
    const [both, struck, bold, boldToo, italic, italicToo, url] = styled;
    if (escaped) add({ ...style, text: escaped });
    else if (code) add({ ...style, code: true, text: code.trim() });
    else if (address !== undefined) {
      // A picture isn't loaded: its address would learn who reads it.
      const link = !picture && isOfWeb(address) ? { link: address } : {};
      for (const span of parseSpans(label || address, { ...style, ...link })) add(span);
    } else if (url) add({ ...style, link: url, text: url });
    else {
      const own = {
        ...((both ?? bold ?? boldToo) && { bold: true }),
        ...((both ?? italic ?? italicToo) && { italic: true }),
        ...(struck && { struck: true }),
      };
      const inner = styled.find(Boolean) ?? '';
      for (const span of parseSpans(inner, { ...style, ...own })) add(span);
    }
  }
  add({ ...style, text: text.slice(done) });
  return spans;
}

/** Within a list it is indented as far as the item's text. */
const FENCE = /^(\s*)(`{3,}|~{3,})/;
const HEADING = /^\s{0,3}(#{1,6})\s+(.*?)\s*#*\s*$/;
const ITEM = /^(\s*)(?:([-*+])|(\d{1,9})[.)])\s+(.*)$/;
/** A quote within a quote is one with it. */
const QUOTE = /^\s{0,3}(?:> ?)+/;
const RULE = /^\s{0,3}([-*_])(\s*\1){2,}\s*$/;
const DIVIDER = /^\s*\|?\s*:?-+:?\s*(\|\s*:?-+:?\s*)*\|?\s*$/;

/**
 * A bar after a backslash doesn't split: 衬衫 \| 白 stays one cell, and parseSpans then removes the
 * backslash.
 */
const cellsOf = (line: string) =>
  line
    .trim()
    .replace(/^\||(?<!\\)\|$/g, '')
    .split(/(?<!\\)\|/)
    .map((cell) => parseSpans(cell.trim()));

/**
 * The first line needs a bar, or a plain line above --- would become a table.
 */
const isTable = (lines: string[], at: number) =>
  lines[at].includes('|') &&
  at + 1 < lines.length &&
  DIVIDER.test(lines[at + 1]) &&
  lines[at + 1].includes('-');

const startsBlock = (lines: string[], at: number) =>
  !lines[at].trim() ||
  [FENCE, HEADING, ITEM, QUOTE, RULE].some((start) => start.test(lines[at])) ||
  isTable(lines, at);

const withoutIndent = (text: string, indent: string) =>
  text.startsWith(indent) ? text.slice(indent.length) : text.trimStart();

/** The block that begins at a line, and the line after it. */
function readBlock(lines: string[], start: number): [Block, number] {
  const line = lines[start];
  // Gives the first later line that is no longer inside the block. It is at least start + 1, which
  // keeps the loop in parseMarkdown moving.
  const end = (isInside: (text: string, at: number) => boolean) => {
    let at = start + 1;
    while (at < lines.length && isInside(lines[at], at)) at += 1;
    return at;
  };
  const [, indent, fence] = FENCE.exec(line) ?? [];
  if (fence) {
    // An unclosed fence runs to the end of the text, so code reads as code while it still arrives;
    // close + 1 then lies past the last line, which ends the loop.
    const close = end((text) => !text.trim().startsWith(fence));
    const code = lines.slice(start + 1, close).map((text) => withoutIndent(text, indent));
    return [{ kind: 'code', text: code.join('\n') }, close + 1];
  }
  // Comes before the items, as - - - fits both patterns.
  if (RULE.test(line)) return [{ kind: 'rule' }, start + 1];
  const heading = HEADING.exec(line);
  if (heading) {
    const [, signs, text] = heading;
    const level = Math.min(signs.length, 3);
    return [{ kind: 'heading', level, spans: parseSpans(text) }, start + 1];
  }
  if (QUOTE.test(line)) {
    const close = end((text) => QUOTE.test(text));
    const inner = lines.slice(start, close).map((text) => text.replace(QUOTE, ''));
    return [{ kind: 'quote', blocks: parseMarkdown(inner.join('\n')) }, close];
  }
  if (isTable(lines, start)) {
    // The divider is let in by its place, because it may have no bar in it.
    const close = end((text, at) => at === start + 1 || text.includes('|'));
    const [head, , ...rows] = lines.slice(start, close).map(cellsOf);
    // A column is right-aligned when its divider cell has its one colon at the end: --: does, :-:
    // and :-- don't.
    const isRight = lines[start + 1]
      .replace(/^\s*\||\|\s*$/g, '')
      .split('|')
      .map((cell) => /^[^:]*:\s*$/.test(cell));
    return [{ kind: 'table', head, rows, isRight }, close];
  }
  const close = end((_text, at) => !startsBlock(lines, at));
  const item = ITEM.exec(line);
  const text = [item?.[4] ?? line, ...lines.slice(start + 1, close)]
    .map((part) => part.trim())
    .join('\n');
  if (!item) return [{ kind: 'paragraph', spans: parseSpans(text) }, close];
  const [, before, , number] = item;
  // Two spaces or a tab make one level, up to 3: five spaces give 2, ten give 3.
  const depth = Math.min(Math.floor(before.replaceAll('\t', '  ').length / 2), 3);
  const marker = number ? `${number}.` : '•';
  return [{ kind: 'item', marker, depth, spans: parseSpans(text) }, close];
}

/** What answers are written in. A text that still grows reads as far as it has come. */
export function parseMarkdown(source: string): Block[] {
  const lines = source.split(/\r?\n/);
  const blocks: Block[] = [];
  for (let at = 0; at < lines.length; ) {
    if (!lines[at].trim()) {
      at += 1;
      continue;
    }
    const [block, next] = readBlock(lines, at);
    blocks.push(block);
    at = next;
  }
  return blocks;
}

/** A text that still grows, without signs whose second half hasn't come. */
export function soFar(text: string) {
  // Trailing signs go first, so a half-arrived closing pair, as in **¥12*, is off before the pairs
  // are counted.
  const told = text.replace(/[*_`]+$/, '');
  const line = told.slice(told.lastIndexOf('\n') + 1);
  // An odd number of pairs splits the line into an even number of pieces: **¥1 gives two, so a
  // closing pair is added.
  return line.split('**').length % 2 ? told : `${told}**`;
}
