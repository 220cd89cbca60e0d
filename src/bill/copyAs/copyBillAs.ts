import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { BillFullRecord } from '../details/BillFullRecord';
import { paidPrice, paidShare } from '../paidPrice';
import { BillCopyAsOptions, type CopyAsOption, copyAsRoutes } from './BillCopyAsOptions';
import { copiedLines, DELETED } from './copiedLines';
import { copiedParty } from './copiedParty';

interface Options {
  /** Both bills are with the same supplier. */
  keepsParty?: boolean;
}

/**
 * Makes another kind of bill with the goods and quantities of a saved one. What they cost there, the new
 * bill says itself, unless both are with the same supplier; what goes back to him is worth what he was paid for it. For an
 * exchange one piece of each comes back from the sale's customer: the cashier takes off what stays.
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
  const isExchange = option === BillCopyAsOptions.EXCHANGE;
  const share = paidShare(details, main.favorMoney);
  const { priceScale } = stores.commonStore;
  const party = keepsParty && { copyOf: main.id, ...(await copiedParty(main, 'provider')) };
  const [route, params] = copyAsRoutes[option];
  navigation.navigate(route, {
    ...params,
    type: 'add',
    data: {
      main: {
        isFromCopy: true,
        ...party,
        ...(isExchange && { compId: main.compId, compName: main.compName }),
      },
      details: copiedLines(option, details).map((line) => {
        const { tenantSpuId, colorId, sizeId, num, unit, price, realPrice } = line;
        const goods = { tenantSpuId, colorId, sizeId, unit, num };
        if (isExchange) return { ...goods, num: -1, relBillDetId: line.id };
        if (isReturn) {
          return { ...goods, num: -num, price, realPrice: paidPrice(realPrice, share, priceScale) };
        }
        return keepsParty ? { ...goods, price, realPrice } : goods;
      }),
      payways: [],
      specials: [],
    },
  });
}
