import { makeAutoObservable, runInAction } from 'mobx';
import { AccountsTypes } from '../../bill/AccountsTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { type Account, accountApi } from '../accountApi';

const CARD_PAY_WAY = 4;

const emptyForm = {
  name: '',
  acctType: -1,
  chanId: -1,
  balMoney: 0,
  rem: '',
  printFlag: 0,
  bankingName: '',
  acctNo: '',
};

type AccountForm = typeof emptyForm;
type AccountRecordForm = Partial<AccountForm> & Partial<Omit<Account, keyof AccountForm>>;

const formOf = (account?: Account): AccountForm => ({
  ...emptyForm,
  ...(account && {
    name: account.name,
    acctType: account.acctType,
    chanId: account.chanId,
    rem: account.rem ?? '',
    printFlag: account.printFlag,
    balMoney: account.openingMoney ?? 0,
    bankingName: account.bankingName ?? '',
    acctNo: account.acctNo ?? '',
  }),
});

/** A new account, or one that is changed. Its mark as default and its use change at once, the rest with a save. */
export class AccountEditStore {
  form: AccountForm;
  isDefault: boolean;
  isInUse: boolean;

  private saved: AccountForm;
  private readonly wasInUse: boolean;
  private readonly record = new SharedRecord<AccountRecordForm, unknown>({
    what: 'account',
    send: (form, hashKey) => accountApi.saveAccount({ jsonParam: { ...form, hashKey } }),
    readAnew: () => this.readAnew(),
    textOf: fieldTexts(
      {
        name: 'name',
        rem: 'remark',
        bankingName: 'accountName',
        acctNo: 'accountNumber',
        openingMoney: 'accountOpeningBalance',
      },
      { acctType: 'type', chanId: 'type', printFlag: 'printForTicket' },
    ),
  });

  constructor(readonly account?: Account) {
    this.form = formOf(account);
    this.saved = this.form;
    this.isDefault = account?.defaultFlag === 1;
    this.wasInUse = account?.flag === 1;
    this.isInUse = this.wasInUse;
    makeAutoObservable<AccountEditStore, 'record'>(this, { account: false, record: false });
    if (account) this.record.opened(this.recordForm);
  }

  get isAdd() {
    return !this.account;
  }

  /** A new account, or one whose server still lets it begin with another amount. */
  get hasOpening() {
    return !this.account || this.account.openingMoney !== undefined;
  }

  get accountId() {
    return this.account?.id;
  }

  get hasChanges() {
    const { form, saved } = this;
    const names = Object.keys(form) as (keyof AccountForm)[];
    return names.some((name) => form[name] !== saved[name]) || (this.isAdd && this.isDefault);
  }

  /** The shop's name for it, and what it is. */
  get isComplete() {
    return Boolean(this.form.name.trim()) && this.form.chanId >= 0;
  }

  /** Money still lies on an account that was in use, or may: stopping it needs a second thought. */
  get asksBeforeStop() {
    // Who may not see balances is told none.
    return this.wasInUse && Number(this.account?.balMoney ?? 1) > 0;
  }

  change(fields: Partial<AccountForm>) {
    this.form = { ...this.form, ...fields };
  }

  private get recordForm(): AccountRecordForm {
    const { account } = this;
    const { balMoney, ...fields } = this.form;
    const isCard = fields.chanId === AccountsTypes.CARD;
    return {
      ...(account ? { ...account, flag: Number(this.isInUse) } : { balMoney }),
      ...(account && this.hasOpening && { openingMoney: balMoney }),
      ...fields,
      ...(isCard && { payCap: CARD_PAY_WAY }),
      defaultFlag: Number(this.isDefault),
    };
  }

  private async readAnew() {
    const now = await stores.accountsStore.readAccount(Number(this.accountId));
    if (!now) throw new Error(t('changedMeanwhile'));
    return new AccountEditStore(now).recordForm;
  }

  async saveAccount() {
    await this.record.save(this.recordForm);
    runInAction(() => {
      this.saved = this.form;
      if (this.isAdd) this.isDefault = false;
    });
    await this.reload();
  }

  /** Gives the name of the account that has the mark after it was taken off this one. */
  async setAsDefaultAccount(isDefault: boolean): Promise<string | undefined> {
    const { accountId: id } = this;
    this.isDefault = isDefault;
    if (!id) return undefined;
    try {
      await accountApi.confirmDefaultAccount({ id, defaultFlag: Number(isDefault) });
    } catch (error) {
      runInAction(() => {
        this.isDefault = !isDefault;
      });
      throw error;
    }
    const standard = await this.followDefault();
    return isDefault ? undefined : standard?.name;
  }

  /** Gives the name of the new default account where this one was it: its mark passes on. */
  async switchUseEnable(isInUse: boolean): Promise<string | undefined> {
    const { accountId: id } = this;
    if (!id) return undefined;
    const wasDefault = this.isDefault;
    this.isInUse = isInUse;
    try {
      await accountApi[isInUse ? 'enableAccount' : 'disableAccount']({ id });
    } catch (error) {
      runInAction(() => {
        this.isInUse = !isInUse;
      });
      throw error;
    }
    const standard = await this.followDefault();
    return wasDefault && !this.isDefault ? standard?.name : undefined;
  }

  private async followDefault() {
    // Where the list couldn't be read, the old one would turn the switch back.
    if (!(await this.reload())) return undefined;
    const standard = stores.accountsStore.availableAccounts.find(
      ({ defaultFlag }) => defaultFlag === 1,
    );
    const isDefault = standard?.id === this.accountId;
    runInAction(() => {
      this.isDefault = isDefault;
    });
    return standard;
  }

  /** Gives whether the list is as it is on the server by now; if not, it is read later. */
  private async reload() {
    const { accountId } = this;
    const { accountsStore } = stores;
    const isRead = await accountsStore.refresh().catch(() => false);
    if (accountId) await loadInBackground(() => accountsStore.renewAccount(accountId));
    return isRead;
  }
}
