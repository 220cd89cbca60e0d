import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import type { BillFullRecord } from '../details/BillFullRecord';
import { BillCopyAsOptions, type CopyAsOption, copyAsRoutes } from './BillCopyAsOptions';
import { copiedLines, DELETED } from './copiedLines';

interface Options {
  /** Both bills are with the same customer or supplier. */
  keepsParty?: boolean;
}

/**
 * Makes another kind of bill with the goods and quantities of a saved one. What they cost there, the new
 * bill says itself.
 */
export async function copyBillAs(
  option: CopyAsOption,
  { main, details = [] }: BillFullRecord,
  navigation: NavigationProp<ParamListBase>,
  { keepsParty = false }: Options = {},
) {
  const lacksGoods = details.some(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  if (lacksGoods) await userAlert({ message: t('invalidGoodsCantCopy') });
  const sign = option === BillCopyAsOptions.PURCHASE_RETURN ? -1 : 1;
  const { id: copyOf, compId, compName } = main;
  const [route, params] = copyAsRoutes[option];
  navigation.navigate(route, {
    ...params,
    type: 'add',
    data: {
      main: { isFromCopy: true, ...(keepsParty && { copyOf, compId, compName }) },
      details: copiedLines(option, details).map(({ tenantSpuId, colorId, sizeId, num, unit }) => ({
        tenantSpuId,
        colorId,
        sizeId,
        num: sign * num,
        unit,
      })),
      payways: [],
      specials: [],
    },
  });
}
