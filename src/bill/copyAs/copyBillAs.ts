import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import type { BillFullRecord } from '../details/BillFullRecord';
import { BillCopyAsOptions, type CopyAsOption, copyAsRoutes } from './BillCopyAsOptions';

const { SALE_BILL, SALE_ORDER, PURCHASE_BILL } = BillCopyAsOptions;

const DELETED = -1;
/** Nothing goes back with an order or a transfer. */
const TAKE_BACK: CopyAsOption[] = [SALE_BILL, PURCHASE_BILL];
/** Services are neither bought nor sent anywhere. */
const SELL: CopyAsOption[] = [SALE_BILL, SALE_ORDER];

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
  const copied = left.filter(
    ({ num, servFlag }) =>
      (num > 0 || TAKE_BACK.includes(option)) && (servFlag !== 1 || SELL.includes(option)),
  );
  const { id: copyOf, compId, compName } = main;
  const [route, params] = copyAsRoutes[option];
  navigation.navigate(route, {
    ...params,
    type: 'add',
    data: {
      main: { isFromCopy: true, ...(keepsParty && { copyOf, compId, compName }) },
      details: copied.map(({ tenantSpuId, colorId, sizeId, num, unit }) => ({
        tenantSpuId,
        colorId,
        sizeId,
        num,
        unit,
      })),
      payways: [],
      specials: [],
    },
  });
}
