import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/i18n';
import type { BillFullRecord } from '../details/BillFullRecord';
import { BillCopyAsOptions, type CopyAsOption, copyAsRoutes } from './BillCopyAsOptions';

const DELETED = -1;
/** Nothing goes back with an order or a transfer. */
const TAKE_BACK: CopyAsOption[] = [BillCopyAsOptions.SALE_BILL, BillCopyAsOptions.PURCHASE_BILL];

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
  const left = details.filter(({ shopSpuFlag }) => shopSpuFlag !== DELETED);
  if (left.length !== details.length) await userAlert({ message: t('invalidGoodsCantCopy') });
  const copied = TAKE_BACK.includes(option) ? left : left.filter(({ num }) => num > 0);
  const { compId, compName } = main;
  const [route, params] = copyAsRoutes[option];
  navigation.navigate(route, {
    ...params,
    type: 'add',
    data: {
      main: { isFromCopy: true, ...(keepsParty && { compId, compName }) },
      details: copied.map(({ tenantSpuId, colorId, sizeId, num, unit }) => ({
        ...{ tenantSpuId, colorId, sizeId, num, unit },
      })),
      payways: [],
      specials: [],
    },
  });
}
