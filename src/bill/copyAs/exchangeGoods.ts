import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import type { BillFullRecord } from '../details/BillFullRecord';
import { askWhichPieces, type BillToOpen } from './askWhichPieces';
import { BillCopyAsOptions, copyAsRoutes } from './BillCopyAsOptions';
import { backOnAccounts } from './backOnAccounts';
import { copiedLines, DELETED } from './copiedLines';

/** A new sale with what comes back of a saved one, by line: each piece is tied to what was paid for it. */
export function exchangeSale(bill: BillFullRecord, nums: ReadonlyMap<number, number>): BillToOpen {
  const [route, params] = copyAsRoutes.exchange;
  const { main, details, payways = [] } = bill;
  const lines = copiedLines(BillCopyAsOptions.EXCHANGE, details).flatMap((line) => {
    const num = nums.get(line.id);
    if (!num) return [];
    const { tenantSpuId, colorId, sizeId, typeId, unit, id: relBillDetId } = line;
    const { dresName: name = '', dresCode: code = '', price: price1 } = line;
    const elsewhere = { name, code, price1 };
    return { tenantSpuId, colorId, sizeId, typeId, unit, num: -num, relBillDetId, elsewhere };
  });
  // Where a part came in another way, no single account can give all of it back.
  const paid = payways.find(
    ({ payFlag, accountId, money }) => payFlag === 1 && accountId && money >= main.totalMoney,
  );
  const refundAccount = paid && String(paid.accountId);
  const refundMoney = backOnAccounts(bill, nums);
  const { compId, compName } = main;
  const data = {
    main: { isFromCopy: true, compId, compName, refundAccount, refundMoney },
    details: lines,
    payways: [],
    specials: [],
  };
  return [route, { ...params, type: 'add', data }];
}

/** What comes back goes on a new sale of this shop, whichever sold it. */
export async function exchangeGoods(
  bill: BillFullRecord,
  navigation: NavigationProp<ParamListBase>,
  title: 'exchangeGoods' | 'refundGoods' = 'exchangeGoods',
) {
  const { details = [] } = bill;
  if (details.some(({ shopSpuFlag }) => shopSpuFlag === DELETED)) {
    await userAlert({ message: t('invalidGoodsCantCopy') });
  }
  const held = copiedLines(BillCopyAsOptions.EXCHANGE, details);
  const make = (nums: ReadonlyMap<number, number>) => exchangeSale(bill, nums);
  await askWhichPieces(bill, held, { title, make }, navigation);
}
