import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { BillFullRecord } from '../details/BillFullRecord';
import { paidPrice, paidShare } from '../paidPrice';
import { BillCopyAsOptions, type CopyAsOption, copyAsRoutes } from './BillCopyAsOptions';
import { copiedLines, DELETED } from './copiedLines';
import { copiedParty } from './copiedParty';
import { exchangeGoods } from './exchangeGoods';

interface Options {
  /** Both bills are with the same supplier. */
  keepsParty?: boolean;
}

/**
 * Makes another kind of bill with the goods and quantities of a saved one. What they cost there, the new
 * bill says itself, unless both are with the same supplier; what goes back to him is worth what he was paid for it.
 */
export async function copyBillAs(
  option: CopyAsOption,
  bill: BillFullRecord,
  navigation: NavigationProp<ParamListBase>,
  { keepsParty = false }: Options = {},
) {
  if (option === BillCopyAsOptions.EXCHANGE) return exchangeGoods(bill, navigation);
  const { main, details = [] } = bill;
  const lacksGoods = details.some(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  if (lacksGoods) await userAlert({ message: t('invalidGoodsCantCopy') });
  const isReturn = option === BillCopyAsOptions.PURCHASE_RETURN;
  const share = paidShare(details, main.favorMoney);
  const { priceScale } = stores.commonStore;
  const party = keepsParty && { copyOf: main.id, ...(await copiedParty(main, 'provider')) };
  const [route, params] = copyAsRoutes[option];
  navigation.navigate(route, {
    ...params,
    type: 'add',
    data: {
      main: { isFromCopy: true, ...party },
      details: copiedLines(option, details).map((line) => {
        const { tenantSpuId, colorId, sizeId, num, unit, price, realPrice } = line;
        const goods = { tenantSpuId, colorId, sizeId, unit, num };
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
