import { AccountsTypes } from '../../bill/AccountsTypes';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { getAccountType } from '../accountType';

/** Which of the shop's accounts its card is: 0 for none of them, nothing where nobody answers. */
export async function askBankAccount(): Promise<number | undefined> {
  await stores.accountsStore.getAvailableAccountsSync();
  const accounts = stores.accountsStore.availableAccounts.filter(
    ({ acctType, chanId }) => getAccountType(acctType, chanId) === AccountsTypes.CARD,
  );
  const options = [...accounts.map(({ name }) => name), t('noShopAccount')];
  return new Promise((resolve) => {
    ActionSheet.showActionSheetWithOptions(
      { title: t('whichAccountIsCard'), options },
      (index: number) => resolve(index < 0 ? undefined : (accounts[index]?.id ?? 0)),
    );
  });
}
