/*
 * Turns the lines of a bill into printable lines of goods, either as a table of the columns the
 * shop has chosen or as a grid of colours and sizes for each style. goodsMarkup picks the columns
 * and one of the two ways. Both merge bill lines into entries with groupBy and entryOf, look up
 * colours and sizes through specNames and hand cells to the layout helpers. An entry takes its
 * price, name and gift mark from its first line, so lines may only be merged under a key that
 * holds whatever the paper shows of them.
 */
import type { BillType } from '../../src/bill/BillType';
import { shownShare } from '../../src/bill/editor/shownShare';
import type { RoundMode } from '../../src/bill/RoundMode';
import { minus } from '../../src/core/numbers/DecimalMath';
import { discountIn } from '../../src/core/numbers/discount';
import { DictType } from '../../src/db/DictType';
import { offeredColumns } from '../../src/print/offeredColumns';
import { wordsIn } from '../../src/print/paper/wrapped';
import type { PrintSettings } from '../../src/print/printSettings';
import {
  type Cell,
  columnLines,
  columnWidths,
  line,
  table,
  textWidth,
} from '../core/documents/printLayout';
import { priceScale, shopParam, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { industryOf } from '../core/places/industry';
import { amount, sum } from '../core/records/amounts';
import { records, roundMoney } from '../core/records/record';
import { specOrder } from '../goods/specOrder';
import type { Sku } from '../stock/openGoods';
import { isWord, type Say } from './printWords';

/** How the goods of a bill are printed. */
export interface GoodsStyle {
  billType: BillType;
  /**
   * What one line of paper holds, counted as textWidth counts; the gaps between columns have to
   * fit in it too.
   */
  width: number;
  say: Say;
  settings: PrintSettings;
  /** "1" sizes stand as columns for each style, "2" for all styles with the same sizes. */
  sizeHead: string;
  /** A figure with the marks that its readers know. */
  figure(text: string): string;
  /** An amount as the paper writes it; "***" for who may not see it. */
  money(amount: unknown): string;
  /** Others read the paper, who may not know what the goods are worth here. */
  isWithoutMoney?: boolean;
}

/** Goods of a bill; without their money for who may not see it. */
export interface PaperLine extends Sku {
  /**
   * Can be below zero, and such lines are kept apart from the others; can also be a part of a
   * whole.
   */
  num: number;
  price?: number;
  realPrice?: number;
  money?: number;
  dresCode?: string;
  spuCode?: string;
  dresName?: string;
  rem?: string;
  isGift?: boolean;
}

/** A style at one price, in several colours and sizes. */
interface Entry {
  /**
   * Has at least one line, since entries are made from groups and a group starts with its first
   * item.
   */
  lines: PaperLine[];
  code: string;
  name: string;
  price: number;
  realPrice: number;
  remark: string;
  isGift: boolean;
}

interface PaperColumn {
  name: string;
  weight: number;
  isStrong: boolean;
}

/**
 * These columns may be narrowed and broken, stand on the left and go above the others when the
 * paper is too narrow. A column that isn't named here counts as a number and keeps its full width.
 */
const TEXTS = ['code', 'name', 'color', 'size', 'remark', 'specifications'];
/** A text that is broken after so many characters can still be read. */
const SHORTEST_TEXT = 6;
/** Longer words are broken where columns are narrow. */
const LONGEST_WORD = 12;
/**
 * textOf has no text for these, so they would stand as empty columns.
 */
const NO_COLUMNS = ['balance', 'score'];
const MONEY = ['price', 'discount', 'realprice', 'total'];

const numOf = (lines: Pick<PaperLine, 'num'>[]) =>
  roundMoney(sum(lines.map(({ num }) => amount(num))));
/** Parts of a metre have the marks of all other figures. */
export const countOf = (lines: Pick<PaperLine, 'num'>[], { figure }: Pick<GoodsStyle, 'figure'>) =>
  figure(String(numOf(lines)));
/**
 * Adds up the money that the lines carry instead of multiplying price by pieces, so the sum agrees
 * with the lines even where their money was rounded.
 */
const moneyOf = (lines: PaperLine[]) => roundMoney(sum(lines.map(({ money }) => amount(money))));

/**
 * Groups come in the order in which their keys first appear, and items keep their order within
 * them; callers rely on both. Keys are compared as a Map does it, so 1 and "1" make two groups.
 */
function groupBy<Item>(items: Item[], keyOf: (item: Item) => unknown): Item[][] {
  const groups = new Map<unknown, Item[]>();
  for (const item of items) {
    const key = keyOf(item);
    groups.set(key, [...(groups.get(key) ?? []), item]);
  }
  return [...groups.values()];
}

/**
 * The first line speaks for all others. A remark is part of the key only where its column is
 * shown; otherwise lines with different remarks can share an entry, but then its remark isn't
 * printed.
 */
const entryOf = (lines: PaperLine[]): Entry => {
  const [first] = lines;
  return {
    lines,
    code: first.dresCode || first.spuCode || '',
    name: first.dresName || '',
    price: amount(first.price),
    realPrice: amount(first.realPrice),
    remark: first.rem || '',
    isGift: Boolean(first.isGift),
  };
};

/**
 * The sign of the pieces is part of the key: 3 sold and 1 returned at the same price stay two
 * entries instead of becoming one of 2.
 */
const sameOnPaper = (one: PaperLine) =>
  [one.tenantSpuId, one.price, one.realPrice, one.isGift, one.num < 0].join('\n');

/** Which columns the shop has chosen for this kind of bill. */
export function chosenColumns({ billType, settings }: GoodsStyle, session: Session) {
  const industry = industryOf(session);
  const facts = {
    isClothesIndustry: !industry || industry === 1,
    useScore: usesScore(session),
  };
  return offeredColumns(billType, facts)
    .map(({ name, weight, show, enable, serverKey }) => {
      // A saved "enable" of false must hold, hence "??", while a saved weight of 0 falls back to
      // the offered one, hence "||". What is saved can't bring back a column whose "show" is off.
      const saved = settings.columns[serverKey];
      const isShown = show && (saved?.enable ?? enable);
      return { name, weight: saved?.weight || weight, isStrong: saved?.font === 2, isShown };
    })
    .filter(({ isShown }) => isShown);
}

/** Colours and sizes by name, without those that say nothing: goods of one colour, of one size. */
function specNames(session: Session) {
  const entries = records('sc_dict', { typeId: [DictType.color, DictType.size].join() }, session);
  const order = specOrder(session);
  // The type is part of the key, since a colour and a size may have the same code. As text, the
  // key also matches whether a code comes as a number or as a string.
  const known = new Map(entries.map((entry) => [`${entry.typeId} ${entry.codeValue}`, entry]));
  const nameOf = (typeId: number, code: unknown) => {
    const entry = known.get(`${typeId} ${code}`);
    return !entry || /"(js|jm)"/.test(entry.props) ? '' : String(entry.codeName);
  };
  return {
    color: ({ colorId }: Sku) => nameOf(DictType.color, colorId),
    size: ({ sizeId }: Sku) => nameOf(DictType.size, sizeId),
    sizeGroup: ({ sizeId }: Sku) => known.get(`${DictType.size} ${sizeId}`)?.parentCode,
    bySize: ({ sizeId }: Sku, other: Sku) => order({ sizeId }, { sizeId: other.sizeId }),
  };
}

type Specs = ReturnType<typeof specNames>;

/** "黑色 M×2 L×1": what the columns don't say of an entry. */
function specTexts(
  lines: PaperLine[],
  { color, size }: Specs,
  style: GoodsStyle,
  isColorSaid: boolean,
  isSizeSaid: boolean,
) {
  if (isColorSaid && isSizeSaid) return [];
  // With a colour column the row has one colour already, so the constant key 0 keeps its lines
  // together. Without one, black M×2 and L×1 become one text, or black×3 if the sizes have a
  // column or no names.
  return groupBy(lines, (own) => (isColorSaid ? 0 : own.colorId)).flatMap((same) => {
    const name = isColorSaid ? '' : color(same[0]);
    const sizes = isSizeSaid
      ? []
      : groupBy(same, (own) => own.sizeId).flatMap((own) => {
          const text = size(own[0]);
          return text ? `${text}×${countOf(own, style)}` : [];
        });
    if (sizes.length) return [name, ...sizes].filter(Boolean).join(' ');
    return name ? `${name}×${countOf(same, style)}` : [];
  });
}

/** Chinese papers name what is paid of the price, the others what comes off. */
function discountText({ price, realPrice }: Entry, say: Say, session: Session) {
  // Without a price there is nothing to take a share of. A paid share of 80 gives "80%" on Chinese
  // papers and "-20%" on others; above 100, as with 110, all write "110%". The word for discount
  // tells which papers are Chinese, so changing that word changes the figures too.
  if (!price) return '';
  const mode = Number(shopParam('sales_price_roundoff_mode', session)) as RoundMode;
  const share = shownShare(price, realPrice, mode, priceScale(session));
  const paid = discountIn('percent', share);
  return say('discount') === '折扣' || paid > 100 ? `${paid}%` : `${minus(paid, 100)}%`;
}

/** The lines of goods as a table of the chosen columns. */
function plainGoods(
  lines: PaperLine[],
  columns: PaperColumn[],
  style: GoodsStyle,
  session: Session,
) {
  const { say, settings, money, width } = style;
  const specs = specNames(session);
  const has = (name: string) => columns.some((column) => column.name === name);
  const isWhole = has('specifications');
  const isColorSaid = has('color') || isWhole;
  const isSizeSaid = has('size') || isWhole;
  const isSpecSaid = isColorSaid && isSizeSaid;
  const isRemarkSaid = has('remark');
  // Only what has a column splits a style into rows. With colours but no sizes as columns, black M
  // 2 and black L 1 are one row of 3, and the sizes follow below it.
  const rowKey = (own: PaperLine) =>
    [
      sameOnPaper(own),
      isColorSaid && own.colorId,
      isSizeSaid && own.sizeId,
      isRemarkSaid && (own.rem ?? ''),
    ].join('\n');
  // Brings the lines of a style together even if the bill has others between them. isRepeated
  // looks only at the row before, so it would miss a style that comes back later.
  const byStyle = groupBy(lines, (own) => own.tenantSpuId).flat();
  const entries = groupBy(byStyle, rowKey).map(entryOf);
  const isRepeated = (place: number) =>
    Boolean(settings.setting.detSuppressRepeatSpu) &&
    place > 0 &&
    entries[place].lines[0].tenantSpuId === entries[place - 1].lines[0].tenantSpuId;

  function textOf(name: string, entry: Entry, place: number): string {
    // Functions, so that only the asked cell is worked out and not, for instance, a discount that
    // has no column.
    const values: Record<string, () => string> = {
      code: () => (isRepeated(place) ? '' : entry.code),
      name: () => (isRepeated(place) ? '' : entry.name),
      color: () => specs.color(entry.lines[0]),
      size: () => specs.size(entry.lines[0]),
      specifications: () =>
        [specs.color(entry.lines[0]), specs.size(entry.lines[0])].filter(Boolean).join(' '),
      num: () => countOf(entry.lines, style),
      price: () => money(entry.price),
      discount: () => style.figure(discountText(entry, say, session)),
      realprice: () => money(entry.realPrice),
      total: () => money(moneyOf(entry.lines)),
      remark: () => entry.remark,
      serialNumber: () => String(place + 1),
    };
    return values[name]?.() ?? '';
  }

  const rows = entries.map((entry, place) => ({
    entry,
    texts: columns.map(({ name }) => textOf(name, entry, place)),
  }));
  const wide = columns.map((column, place) => {
    const title = isWord(column.name) ? say(column.name) : '';
    const longest = Math.max(textWidth(title), ...rows.map(({ texts }) => textWidth(texts[place])));
    const isText = TEXTS.includes(column.name);
    const words = [title, ...rows.map(({ texts }) => texts[place])].flatMap(wordsIn);
    const widths = words.map((own) => textWidth(own.trimEnd()));
    // A text column may shrink to its longest word, within 6 and 12, but needs no more than its
    // longest text. With texts up to 24 wide, a longest word of 9 gives a least width of 9, and
    // one of 20 gives 12. If no text is wider than 4, it stays at 4.
    const word = Math.min(Math.max(SHORTEST_TEXT, ...widths), LONGEST_WORD);
    // "place" keeps the column's index in texts, which its position in the layout no longer tells
    // once columns are split over several lines.
    return {
      ...column,
      title,
      place,
      isText,
      least: isText ? Math.min(longest, word) : longest,
      most: longest,
    };
  });
  // What doesn't fit side by side has its texts above its numbers.
  const layout = columnWidths(wide, width)
    ? columnLines(wide, width)
    : [true, false].flatMap((isText) =>
        columnLines(
          wide.filter((column) => column.isText === isText),
          width,
        ),
      );
  // Titles and rows go through the same layout, so each value stands below its title even when the
  // columns take several lines.
  const inColumns = (cellOf: (column: (typeof wide)[number]) => string) =>
    layout.flatMap(({ columns: own, widths }) =>
      table(widths, [
        line(
          ...own.map(
            (column, place): Cell => ({
              text: cellOf(column),
              width: column.isText ? widths[place] : undefined,
              align: column.isText ? 'left' : 'right',
              isStrong: column.isStrong,
            }),
          ),
        ),
      ]),
    );

  return [
    ...inColumns(({ title }) => title),
    ...rows.flatMap(({ entry, texts }) => [
      ...inColumns(({ place }) => texts[place]),
      ...(entry.isGift ? [line({ text: `【${say('gift')}】` })] : []),
      ...(settings.enableSeparateLinePrint && !isSpecSaid
        ? separateSpecs(entry, specs, style)
        : specTexts(entry.lines, specs, style, isColorSaid, isSizeSaid).map((text) =>
            line({ text: `· ${text}`, width }),
          )),
    ]),
  ];
}

/** Each colour and size on a line of its own, with its pieces and money. */
function separateSpecs({ lines }: Entry, { color, size }: Specs, style: GoodsStyle) {
  const { money, width, isWithoutMoney } = style;
  const rows = lines.flatMap((own) => {
    const name = [color(own), size(own)].filter(Boolean).join(' ');
    return name ? [{ name, num: `×${countOf([own], style)}`, money: money(own.money) }] : [];
  });
  // Goods without colour and size names leave no rows, and Math.max of nothing would give
  // -Infinity as a width.
  if (!rows.length) return [];
  if (isWithoutMoney) return rows.map(({ name, num }) => line({ text: `· ${name} ${num}` }));
  const right = Math.max(...rows.map((row) => textWidth(row.money)));
  const middle = Math.max(...rows.map((row) => textWidth(row.num)));
  // The 2 are the gaps between three columns: on a width of 32, with 3 for the pieces and 6 for
  // the money, the name gets 21.
  return table(
    [width - middle - right - 2, middle, right],
    rows.map((row) =>
      line(
        { text: `· ${row.name}` },
        { text: row.num, align: 'right' },
        { text: row.money, align: 'right' },
      ),
    ),
  );
}

/** One row a colour, the sizes as columns. What doesn't fit beside each other goes below. */
function sizeTable(lines: PaperLine[], specs: Specs, style: GoodsStyle, withHead: boolean) {
  const { width, say } = style;
  const sizes = groupBy(lines, (own) => own.sizeId).sort(([one], [other]) =>
    specs.bySize(one, other),
  );
  const colors = groupBy(lines, (own) => own.colorId);
  const names = colors.map(([own]) => specs.color(own) || '-');
  // Colour names get at least 4 but at most a third of the paper, so that long ones leave room for
  // the sizes.
  const first = Math.min(Math.max(4, ...names.map(textWidth)), Math.floor(width / 3));
  const titles = sizes.map(([own]) => specs.size(own) || say('num'));
  const numIn = (own: PaperLine[], sizeId: unknown) => {
    const ofSize = own.filter((one) => one.sizeId === sizeId);
    // A size that a colour lacks stays blank instead of showing 0. The lines of no pieces that
    // sizeHeadGoods adds rely on this.
    return numOf(ofSize) ? countOf(ofSize, style) : '';
  };
  const cell = Math.max(
    3,
    ...titles.map(textWidth),
    ...colors.map((own) => textWidth(String(numOf(own)))),
  );
  const last = Math.max(textWidth(say('sum')), cell);
  // Each size takes its cell and a gap. With a width of 32, 4 for names, 4 for the sum and cells
  // of 3, 23 / 4 gives 5 sizes a line, so 7 sizes make chunks of 5 and 2. At least 1 keeps the
  // chunks from being endless on narrow paper.
  const perLine = Math.max(1, Math.floor((width - first - last - 1) / (cell + 1)));
  const chunks = Array.from({ length: Math.ceil(sizes.length / perLine) }, (_, place) =>
    sizes.slice(place * perLine, (place + 1) * perLine),
  );
  const right = (text: unknown): Cell => ({ text: String(text), align: 'right' });
  return chunks.flatMap((chunk, place) => {
    const isLast = place === chunks.length - 1;
    const offset = place * perLine;
    const used = first + chunk.length * (cell + 1) + (isLast ? last + 1 : 0);
    // The names take what is left, so every chunk fills the paper. In that example the names get
    // 12 in the first chunk and 19 in the last, which alone has the sum.
    const widths = [first + (width - used), ...chunk.map(() => cell), ...(isLast ? [last] : [])];
    return table(widths, [
      ...(withHead || chunks.length > 1
        ? [
            line(
              { text: say('color') },
              ...chunk.map((_own, index) => right(titles[offset + index])),
              ...(isLast ? [right(say('sum'))] : []),
            ),
          ]
        : []),
      ...colors.map((own, index) =>
        line(
          { text: names[index] },
          ...chunk.map(([{ sizeId }]) => right(numIn(own, sizeId))),
          ...(isLast ? [right(countOf(own, style))] : []),
        ),
      ),
    ]);
  });
}

/**
 * Prints a head and a grid of sizes for each entry. The columns only decide whether the number,
 * price and discount stand in the head; code, name, paid price, pieces and total don't depend on
 * them.
 */
function sizeHeadGoods(
  lines: PaperLine[],
  columns: PaperColumn[],
  style: GoodsStyle,
  session: Session,
) {
  const { say, money, width, sizeHead } = style;
  const specs = specNames(session);
  const has = (name: string) => columns.some((column) => column.name === name);
  const entries = groupBy(lines, sameOnPaper).map(entryOf);
  // Numbers are given before entries are grouped by their sizes, so they follow the bill: if the
  // first and third share sizes, the paper reads 1, 3, 2.
  const places = new Map(entries.map((entry, place) => [entry, place + 1]));

  const headOf = (entry: Entry) => {
    const { code, name, price, realPrice, isGift } = entry;
    const total = money(moneyOf(entry.lines));
    const title = [
      has('serialNumber') ? `${places.get(entry)}.` : '',
      code,
      name,
      isGift ? `【${say('gift')}】` : '',
    ];
    // Price and discount are left out where the paid price is the same, as they would say nothing
    // more.
    const prices = [
      has('price') && price !== realPrice ? `${say('price')}${money(price)}` : '',
      has('discount') && price !== realPrice ? style.figure(discountText(entry, say, session)) : '',
      `${money(realPrice)}×${countOf(entry.lines, style)}`,
    ];
    return [
      line({ text: title.filter(Boolean).join(' '), width }),
      ...table(
        [width - textWidth(total) - 1, textWidth(total)],
        [line({ text: prices.filter(Boolean).join(' ') }, { text: total, align: 'right' })],
      ),
    ];
  };

  if (sizeHead === '1') {
    return entries.flatMap((entry) => [
      ...headOf(entry),
      ...sizeTable(entry.lines, specs, style, true),
    ]);
  }
  // Styles with the same sizes stand below one line of them.
  return groupBy(entries, ({ lines: [own] }) => specs.sizeGroup(own)).flatMap((group) => {
    const all = group.flatMap((entry) => entry.lines);
    // One line of no pieces for each size in the group: it adds a column to a style's grid without
    // changing any sum.
    const allSizes = groupBy(all, (own) => own.sizeId).map(([own]) => ({ ...own, num: 0 }));
    return group.flatMap((entry, place) => {
      const color = entry.lines[0].colorId;
      // The added lines take a colour that the entry has, or they would add a row. Styles with M
      // and L, and with L and XL, both get M, L and XL, so the titles above the first also hold
      // for the second.
      const filled = [...entry.lines, ...allSizes.map((own) => ({ ...own, colorId: color }))];
      return [...headOf(entry), ...sizeTable(filled, specs, style, place === 0)];
    });
  });
}

/** The goods of a bill with their sums. */
export function goodsMarkup(lines: PaperLine[], style: GoodsStyle, session: Session): string[] {
  if (!lines.length) return [];
  const left = style.isWithoutMoney ? [...NO_COLUMNS, ...MONEY] : NO_COLUMNS;
  const columns = chosenColumns(style, session).filter(({ name }) => !left.includes(name));
  // Any other value of sizeHead, also none, gives the plain table.
  const draw = style.sizeHead === '1' || style.sizeHead === '2' ? sizeHeadGoods : plainGoods;
  return draw(lines, columns, style, session);
}
