/*
 * Holds a fixed table of tiles, each with its rights and a function that picks its figure out of
 * the sums. A caller first gets the tiles that the user may open, in table order, and then passes
 * the sums to each `value` itself. Rights are checked and titles translated at every call, so the
 * result reflects the moment of asking.
 */
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { StatisticalSums } from './statisticalRows';
import { StatisticalType } from './statisticalTypes';

const { goods } = Features;

interface Tile {
  type: StatisticalType;
  title: TextKey;
  /** One of them is enough. */
  rights: string[];
  value: (sums: StatisticalSums) => string | number | undefined;
}

const { INV, SALE, PURCHASE, CUSTOMER, TRANSFERS, PROFITS } = StatisticalType;

/**
 * A zero or missing number carries no sign: '-' with 5 gives '-5', but '-' with 0 gives '0'.
 */
const signed = (sign: string, num = 0) => (num ? `${sign}${num}` : '0');

const TILES: Tile[] = [
  {
    type: INV,
    title: 'stock',
    rights: [goods.statisticalStock, goods.checkInv],
    value: ({ stockNum }) => stockNum,
  },
  {
    type: SALE,
    title: 'sales',
    rights: [goods.statisticalSale],
    value: ({ salesNum }) => salesNum,
  },
  {
    type: PURCHASE,
    title: 'purchase',
    rights: [goods.statisticalPurchase],
    value: ({ purNum }) => purNum,
  },
  {
    type: CUSTOMER,
    title: 'customer',
    rights: [goods.statisticalCust],
    value: ({ custNum }) => custNum,
  },
  {
    type: TRANSFERS,
    title: 'transfers',
    rights: [goods.statisticalTransfer],
    // Only `moveOutNum` decides whether there is a value. A missing `moveInNum` counts as 0, so 3
    // out and none in gives '-3 / 0'.
    value: ({ moveOutNum, moveInNum }) =>
      moveOutNum === undefined
        ? undefined
        : `${signed('-', moveOutNum)} / ${signed('+', moveInNum)}`,
  },
  {
    type: PROFITS,
    title: 'sales_profit',
    rights: [goods.statisticalProfit],
    // Compared with undefined so that a profit of 0 is still shown as money.
    value: ({ profit }) => (profit === undefined ? undefined : moneyText(profit)),
  },
];

/** Those that the user may open. */
export const statisticalTiles = () =>
  TILES.filter(({ rights }) => rights.some(PermissionSvc.hasPermission)).map(
    ({ type, title, value }) => ({ type, title: t(title), value }),
  );
