import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { minus, times } from '../../core/numbers/DecimalMath';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { BillFullLine, BillFullRecord } from '../details/BillFullRecord';
import { paidPrice, paidShare } from '../paidPrice';
import { askWhichPieces, type BillToOpen } from './askWhichPieces';
import { BillCopyAsOptions, type CopyAsOption, copyAsRoutes } from './BillCopyAsOptions';
import { copiedLines, DELETED } from './copiedLines';
import { copiedParty } from './copiedParty';
import { exchangeGoods } from './exchangeGoods';

interface Options {
  /** Both bills are with the same supplier. */
  keepsParty?: boolean;
}

/** What goes back for a piece: the supplier may have let something off the whole bill. */
function returnPrices({ main, details = [] }: BillFullRecord) {
  const share = paidShare(details, main.favorMoney);
  return ({ realPrice }: BillFullLine) =>
    paidPrice(realPrice, share, stores.commonStore.priceScale);
}

/** What can go back to a supplier, with its money for who may see that. */
function boughtLines(bill: BillFullRecord) {
  const priceOf = returnPrices(bill);
  return copiedLines(BillCopyAsOptions.PURCHASE_RETURN, bill.details).map((line) =>
    seesCosts()
      ? { ...line, moneyForReturn: times(priceOf(line), minus(line.num, line.returnNum ?? 0)) }
      : { ...line, money: 0 },
  );
}

/** Makes another kind of bill with the goods and quantities of a saved one. */
export async function copyBillAs(
  option: CopyAsOption,
  bill: BillFullRecord,
  navigation: NavigationProp<ParamListBase>,
  options: Options = {},
) {
  if (option === BillCopyAsOptions.EXCHANGE) return exchangeGoods(bill, navigation);
  const { details = [] } = bill;
  const lacksGoods = details.some(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  if (lacksGoods) await userAlert({ message: t('invalidGoodsCantCopy') });
  const make = (nums?: ReadonlyMap<number, number>) => copiedBill(option, bill, options, nums);
  if (option === BillCopyAsOptions.PURCHASE_RETURN) {
    const returning = { title: 'refundGoods', pieces: 'boughtPieces', make } as const;
    return askWhichPieces(bill, boughtLines(bill), returning, navigation);
  }
  navigation.navigate(...(await make()));
}

/**
 * What the goods cost on the saved bill, the new one says itself, unless both are with the same supplier; what goes back
 * to him is worth what he was paid for it.
 */
async function copiedBill(
  option: CopyAsOption,
  bill: BillFullRecord,
  { keepsParty = false }: Options,
  nums?: ReadonlyMap<number, number>,
): Promise<BillToOpen> {
  const isReturn = option === BillCopyAsOptions.PURCHASE_RETURN;
  const priceOf = returnPrices(bill);
  const { main, details } = bill;
  const party = keepsParty && { copyOf: main.id, ...(await copiedParty(main, 'provider')) };
  const [route, params] = copyAsRoutes[option];
  const lines = copiedLines(option, details).flatMap((line) => {
    const { tenantSpuId, colorId, sizeId, unit, price, realPrice } = line;
    const num = nums ? (nums.get(line.id) ?? 0) : line.num;
    const goods = { tenantSpuId, colorId, sizeId, unit, num };
    if (!num) return [];
    if (isReturn) {
      return { ...goods, num: -num, price, realPrice: priceOf(line), boughtLineId: line.id };
    }
    return keepsParty ? { ...goods, price, realPrice } : goods;
  });
  const data = {
    main: { isFromCopy: true, ...party },
    details: lines,
    payways: [],
    specials: [],
  };
  return [route, { ...params, type: 'add', data }];
}
