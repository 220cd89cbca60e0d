import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { divide, minus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { BillFullLine, BillFullRecord } from '../details/BillFullRecord';
import { BillCopyAsOptions, type CopyAsOption, copyAsRoutes } from './BillCopyAsOptions';
import { copiedLines, DELETED } from './copiedLines';
import { copiedParty } from './copiedParty';

/** What is left of a line comes back for what was paid, whatever it costs now. */
function soldPieces(line: BillFullLine) {
  const { price, typeId, moneyForReturn = 0 } = line;
  const left = minus(line.num, line.returnNum ?? 0);
  const unit = 10 ** stores.commonStore.priceScale;
  const realPrice = Math.floor(times(divide(moneyForReturn, left), unit) + 1e-6) / unit;
  return { num: -left, price, realPrice, typeId };
}

interface Options {
  /** Both bills are with the same supplier. */
  keepsParty?: boolean;
}

/**
 * Makes another kind of bill with the goods and quantities of a saved one. What they cost there, the new
 * bill says itself; only what goes back is worth what was paid for it.
 */
export async function copyBillAs(
  option: CopyAsOption,
  { main, details = [] }: BillFullRecord,
  navigation: NavigationProp<ParamListBase>,
  { keepsParty = false }: Options = {},
) {
  const lacksGoods = details.some(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  if (lacksGoods) await userAlert({ message: t('invalidGoodsCantCopy') });
  const isReturn = option === BillCopyAsOptions.PURCHASE_RETURN;
  const isSaleReturn = option === BillCopyAsOptions.SALE_RETURN;
  const party = (keepsParty || isSaleReturn) && {
    copyOf: main.id,
    ...(await copiedParty(main, isSaleReturn ? 'customer' : 'provider')),
  };
  // What a stopped customer has bought comes back for nobody else.
  const isHis = party && party.compId === (main.compId ?? 0);
  const [route, params] = copyAsRoutes[option];
  navigation.navigate(route, {
    ...params,
    type: 'add',
    data: {
      main: { isFromCopy: true, ...party },
      details: copiedLines(option, details).map((line) => {
        const { tenantSpuId, colorId, sizeId, num, unit, price, realPrice } = line;
        const goods = { tenantSpuId, colorId, sizeId, unit };
        if (isSaleReturn) {
          return { ...goods, ...soldPieces(line), ...(isHis && { relBillDetId: line.id }) };
        }
        return isReturn ? { ...goods, num: -num, price, realPrice } : { ...goods, num };
      }),
      payways: [],
      specials: [],
    },
  });
}
