import { ActionSheet } from '../../components/popup/ActionSheet';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';

/** The kind of account that a bank card is. */
const BANK = 13;

/** Which of the shop's accounts its card is: 0 for none of them, nothing where nobody answers. */
export async function askBankAccount(): Promise<number | undefined> {
  await stores.accountsStore.getAvailableAccountsSync();
  const accounts = stores.accountsStore.availableAccounts.filter(
    ({ acctType }) => Number(acctType) === BANK,
  );
  const options = [...accounts.map(({ name }) => name), t('noShopAccount')];
  return new Promise((resolve) => {
    ActionSheet.showActionSheetWithOptions(
      { title: t('whichAccountIsCard'), options },
      (index: number) => resolve(index < 0 ? undefined : (accounts[index]?.id ?? 0)),
    );
  });
}
