import { round, times } from '../../core/numbers/DecimalMath';
import { seesCosts } from '../../core/rights/seesCosts';
import { percentText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import type { Compared, Diary, DiaryEntry, DiaryField } from './Diary';

/** A figure of a period, beside the one of the compared period where there is one. */
export interface ComparisonRow {
  /** The name of a shop, or of the figure where all are added up. */
  shopName: string;
  current?: string;
  last?: string;
  linkRatio?: string;
  improve?: boolean;
  value?: string;
}

/** One figure: of all shops together, then of each. */
export interface ComparisonItem {
  colTitle: string;
  isMoney?: boolean;
  data: ComparisonRow[];
}

interface Figure {
  field: DiaryField;
  label: TextKey;
  isMoney?: boolean;
  isShare?: boolean;
  /** It tells what goods cost. */
  isCost?: boolean;
  /** It is shown only where it isn't the same as this one. */
  unlike?: DiaryField;
}

/** What each section shows, by the word with which the server's fields begin. */
const SECTIONS = {
  sales: {
    title: 'sales',
    figures: [
      { field: 'salesMoney', label: 'salesSum', isMoney: true },
      { field: 'salesNum', label: 'salesPieces' },
      { field: 'billNum', label: 'salesBills' },
      { field: 'purchaseNum', label: 'billsInAverage', unlike: 'billNum' },
      { field: 'moneyPerBill', label: 'moneyPerBill', isMoney: true },
      { field: 'numPerBill', label: 'piecesPerBill' },
      { field: 'backMoney', label: 'returnedMoney', isMoney: true },
    ],
  },
  cust: {
    title: 'customers',
    figures: [
      { field: 'addNum', label: 'customersAdded' },
      { field: 'buyerNum', label: 'customersBought' },
      { field: 'oldBuyerNum', label: 'customersCameBack' },
      { field: 'rechargeMoney', label: 'moneyRecharged', isMoney: true },
    ],
  },
  goods: {
    title: 'goods',
    figures: [
      { field: 'purNum', label: 'piecesPurchased' },
      { field: 'purMoney', label: 'moneyPurchased', isMoney: true, isCost: true },
      { field: 'stockNum', label: 'piecesInStock' },
      { field: 'stockMoney', label: 'moneyInStock', isMoney: true, isCost: true },
    ],
  },
  profit: {
    title: 'netProfit',
    figures: [
      { field: 'profit', label: 'sales_profit', isMoney: true },
      { field: 'grossProfitMargin', label: 'salesProfitRate', isShare: true },
    ],
  },
} satisfies Record<string, { title: TextKey; figures: Figure[] }>;

export type DiarySection = keyof typeof SECTIONS;

const percent = (fraction: number | undefined, decimals: number) =>
  percentText(round(times(fraction || 0, 100), decimals).toFixed(decimals));

/** Profit has no share in sales where goods only came back: then both don't have the same sign. */
const marginOf = (margin = 0, profit = margin, decimals = 2) =>
  Math.sign(margin) === Math.sign(profit) ? percent(margin, decimals) : '--';

/** How much a figure changed, as text; there is none where nothing stood before. */
export const deallinkRatio = (last: number, _current: number, linkRatio: number) =>
  last ? percent(linkRatio, 2) : '--';

function besideRow({ field, label, isShare }: Figure, entry: DiaryEntry<Compared>): ComparisonRow {
  const { current = 0, last = 0, linkRatio } = entry[field] ?? {};
  const { profit } = entry;
  const shown = (figure: number, of?: number) =>
    isShare ? marginOf(figure, of, 2) : String(figure || 0);
  return {
    shopName: entry.shopName || t(label),
    current: shown(current, profit?.current),
    last: shown(last, profit?.last),
    linkRatio: deallinkRatio(Number(last), Number(current), Number(linkRatio) || 0),
    improve: Number(current) > Number(last),
  };
}

const aloneRow = ({ field, label, isShare }: Figure, entry: DiaryEntry<number>): ComparisonRow => ({
  shopName: entry.shopName || t(label),
  value: isShare ? marginOf(entry[field], entry.profit, 0) : String(entry[field] ?? 0),
});

function itemsOf<Entry extends DiaryEntry<unknown>>(
  section: DiarySection,
  all: Entry,
  shops: Entry[] = [],
  row: (figure: Figure, entry: Entry) => ComparisonRow,
): ComparisonItem[] {
  const { title, figures } = SECTIONS[section];
  // Profit has always both of its figures.
  const isTold = ({ field, isCost, unlike }: Figure) =>
    (section === 'profit' || field in all) &&
    (!isCost || seesCosts()) &&
    (!unlike ||
      [all, ...shops].some(
        (entry) => JSON.stringify(entry[field]) !== JSON.stringify(entry[unlike]),
      ));
  return (figures as Figure[]).filter(isTold).map((figure) => ({
    colTitle: t(title),
    isMoney: figure.isMoney,
    data: [all, ...shops].map((entry) => row(figure, entry)),
  }));
}

/** What a section shows of the server's figures; nothing before they are there. */
export function comparisonItems(section: DiarySection, data: Diary = {}): ComparisonItem[] {
  const beside = data[`${section}Quota`];
  if (beside) return itemsOf(section, beside, data[`${section}QuotaShops`], besideRow);
  const alone = data[`${section}Diary`];
  return alone ? itemsOf(section, alone, data[`${section}DiaryShops`], aloneRow) : [];
}
