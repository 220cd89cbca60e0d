import { BillType } from '../bill/BillType';
import { BillPrintConfigItemColName, PRINT_COLUMNS, type PrintColumn } from './printColumns';

/** What a shop's goods and bills have, as far as columns depend on it. */
export interface ShopFacts {
  isClothesIndustry: boolean;
  useScore: boolean;
}

const WITH_COLUMNS: BillType[] = [
  BillType.SALE,
  BillType.ORDER,
  BillType.PURCHASE,
  BillType.TRANSFERS,
  BillType.PURCHASE_ORDER,
];

const BOUGHT: BillType[] = [BillType.PURCHASE, BillType.TRANSFERS, BillType.PURCHASE_ORDER];
const EARNING: BillType[] = [BillType.SALE, BillType.RECEIPT, BillType.RECHARGE];

const { Color, Size } = BillPrintConfigItemColName;

function isOffered(name: string, billType: BillType, { isClothesIndustry, useScore }: ShopFacts) {
  if (name === Color || name === Size) return isClothesIndustry;
  if (name === 'specifications') return !isClothesIndustry;
  if (name === 'price' || name === 'discount') return !BOUGHT.includes(billType);
  if (name === 'total' || name === 'balance') return billType !== BillType.TRANSFERS;
  if (name === 'score') return useScore && EARNING.includes(billType);
  return true;
}

/** The columns that a kind of bill can have in a shop; `enable` says which it has at first. */
export function offeredColumns(
  billType: BillType,
  facts: ShopFacts,
): (PrintColumn & { show: boolean })[] {
  if (!WITH_COLUMNS.includes(billType)) return [];
  return PRINT_COLUMNS.map((column) => {
    const show = isOffered(column.name, billType, facts);
    const isOff = column.name === 'realprice' && billType === BillType.TRANSFERS;
    return { ...column, show, enable: show && !isOff && column.enable };
  });
}
