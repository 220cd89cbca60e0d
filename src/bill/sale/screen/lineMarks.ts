import type { Activity } from '../../../core/Activity';
import type { LineMark } from '../../cells/LineMarks';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import type { CoreBillEditorStore } from '../../editor/CoreBillEditorStore';
import { salePriceType, wantedPriceType } from '../../editor/salePriceType';
import type { SaleEditorStore } from '../SaleEditorStore';
import { missingStock } from './missingStock';

interface Row {
  isGift: boolean;
  /** The promotion that the goods fall under. */
  matchAct?: Activity;
  actDisable: boolean;
}

const COUNT_LIMIT = 10;
const BUY_X_FREE_Y = 15;
const NTH_PIECE = 16;

/** The customer bought the same colour and size before. */
const isBoughtAgain = ({ num, goodsItem }: BillDetailItem, isGift: boolean) =>
  !isGift && num > 0 && goodsItem.repFlag === 1;

/** What is to be seen beside the goods of a row. `line` is one of its lines. */
export function lineMarks(store: SaleEditorStore, line: BillDetailItem, row: Row): LineMark[] {
  const { goodsItem, num } = line;
  const { isGift, actDisable } = row;
  const act = actDisable ? undefined : row.matchAct;
  const { goodsPriceType, promotions } = store;
  const isAtRetail =
    store.getPrice(goodsItem) > 0 &&
    salePriceType(goodsItem, goodsPriceType) !== wantedPriceType(goodsItem, goodsPriceType);
  const marks: [LineMark, unknown][] = [
    ['giftMark', isGift],
    ['mainReturn', num < 0],
    ['specialPrice', goodsItem.isSpecialPrice],
    ['retailPriceMark', !isGift && isAtRetail],
    ['timeLimitMark', !isGift && promotions.timeLimitedStyles.has(String(goodsItem.tenantSpuId))],
    ['countLimitMark', act?.actType === COUNT_LIMIT],
    ['buyXFreeYMark', act?.actType === BUY_X_FREE_Y],
    [
      act?.actType === NTH_PIECE ? 'nthPieceMark' : 'commonActMark',
      act && promotions.acts.common.includes(act),
    ],
    ['fullReductionMark', !isGift && num > 0 && promotions.isFullReduced(goodsItem)],
  ];
  return marks.filter(([, isShown]) => isShown).map(([mark]) => mark);
}

/** What is to be seen beside a colour and size. */
export function variantMarks(store: SaleEditorStore, line: BillDetailItem, isGift: boolean) {
  const warning = missingStock(store, line);
  const marks: LineMark[] = warning ? [{ warning }] : [];
  return isBoughtAgain(line, isGift) ? [...marks, 'boughtBefore' as const] : marks;
}

/** What the shop lacks of lines; a style says it of those that aren't shown. */
export const stockWarnings = (store: CoreBillEditorStore, lines: BillDetailItem[]): LineMark[] =>
  [...new Set(lines.flatMap((line) => missingStock(store, line) ?? []))].map((warning) => ({
    warning,
  }));

/** Both for a row that stands for its line alone. */
export const ownLineMarks = (
  store: SaleEditorStore,
  line: BillDetailItem,
  row: Row,
): LineMark[] => [...lineMarks(store, line, row), ...variantMarks(store, line, row.isGift)];
