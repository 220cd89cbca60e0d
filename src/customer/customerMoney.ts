import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { HIDDEN } from '../core/texts/hidden';
import { type TextKey, t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import { listed } from '../core/texts/punctuation';
import { type Held, heldMoney } from './heldMoney';

/** What a customer has or owes, as far as the user may see it. */
export function customerMoney(held: Held): { title: TextKey; value: string }[] {
  if (!PermissionSvc.hasGeneralPermission(Generals.customerBalance)) {
    return [{ title: 'balance', value: HIDDEN }];
  }
  if (held.balance === undefined) return [{ title: 'balance', value: t('notKnown') }];
  return heldMoney(held, stores.commonStore.keepsDebtApart).map(({ title, money }) => ({
    title,
    value: moneyText(money),
  }));
}

/** The same in a row that is called his balance. */
export const customerMoneyInWords = (held: Held) =>
  listed(
    customerMoney(held).map(({ title, value }) =>
      title === 'balance' ? value : `${t(title)} ${value}`,
    ),
  );
