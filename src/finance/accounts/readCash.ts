import { AccountsTypes } from '../../bill/AccountsTypes';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { accountApi } from '../accountApi';
import { getAccountType } from '../accountType';

/** What lies in cash in the own shop now; unset where the server doesn't tell it. */
export async function readCash(): Promise<number | undefined> {
  const { shopId } = stores.commonStore;
  const { data } = await accountApi.getAccountsList({ shopId, flag: 1 });
  const cash = (data.rows ?? []).filter(
    ({ acctType, chanId }) => getAccountType(acctType, chanId) === AccountsTypes.CASH,
  );
  const sum = plus(...cash.map(({ balMoney }) => balMoney));
  return Number.isNaN(sum) ? undefined : sum;
}
