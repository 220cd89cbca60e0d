import type { BillFullLine } from '../details/BillFullRecord';
import { BillCopyAsOptions, type CopyAsOption } from './BillCopyAsOptions';

const { SALE_BILL, SALE_ORDER, PURCHASE_BILL, PURCHASE_RETURN, EXCHANGE } = BillCopyAsOptions;

export const DELETED = -1;
/** Nothing goes back with an order or a transfer. */
const TAKE_BACK: CopyAsOption[] = [SALE_BILL, PURCHASE_BILL];
/** Nobody brings back what he has brought back. */
const BRING_BACK: CopyAsOption[] = [EXCHANGE, PURCHASE_RETURN];
/** Services are neither bought nor sent anywhere. */
const SELL: CopyAsOption[] = [SALE_BILL, SALE_ORDER];

/** What a bill of another kind takes over of a saved one: goods that were deleted since can't come along. */
export const copiedLines = (option: CopyAsOption, lines: readonly BillFullLine[] = []) =>
  lines.filter((line) => {
    const { num, returnNum = 0, servFlag, shopSpuFlag } = line;
    return (
      shopSpuFlag !== DELETED &&
      (num > 0 || TAKE_BACK.includes(option)) &&
      (servFlag !== 1 || SELL.includes(option)) &&
      (num > returnNum || !BRING_BACK.includes(option))
    );
  });
