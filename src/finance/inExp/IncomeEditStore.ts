import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { PayTypes } from '../../bill/PayTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { GoodsPictures } from '../../goods/editor/images/GoodsPictures';
import type { Account } from '../accountApi';
import { isFilledByHand } from '../accounts/accountKinds';
import { InExpType, inExpTypeNumber, OWN_TRANSFER } from './InExpType';
import { type InExpBill, type InExpCategory, incomeExpenseApi } from './incomeExpenseApi';
import { tellInExpChanged } from './tellInExpChanged';
import { voidInExpBill } from './voidInExpBill';

type ChosenCategory = Pick<InExpCategory, 'codeName' | 'bizCode'> & Partial<InExpCategory>;

/** The account that sales go to as well. */
const usualAccount = () =>
  stores.accountsStore.availableAccounts.find(
    (account) => account.defaultFlag === 1 && isFilledByHand(account),
  );

/** One page of the editor: an income or an expense while it is written, or one that was saved. */
export class IncomeEditStore {
  date = DateUtl.currentDate();
  /** The name of the category. */
  type = '';
  catId = '';
  accountItem?: Pick<Account, 'id' | 'name' | 'chanId'> = usualAccount();
  amount = 0;
  /** Who handled it. */
  company: string;
  ownerId: string;
  remark = '';
  billNo = '';
  isVoided = false;
  /** A saved bill can only be read. */
  enableEdit = true;

  private isTouched = false;
  /** Was saved without an answer, and is to be taken back. */
  private arrivedId?: number = undefined;
  private readonly saveKey: SaveKey;

  constructor(
    readonly inExpType: InExpType,
    readonly pictures = new GoodsPictures(),
  ) {
    const { user } = stores.userStore;
    this.company = user?.userName ?? '';
    this.ownerId = String(user?.userId ?? '');
    this.saveKey = new SaveKey(inExpType, tellInExpChanged);
    makeAutoObservable<IncomeEditStore, 'saveKey' | 'isTouched' | 'arrivedId'>(this, {
      isTouched: false,
      arrivedId: false,
      accountItem: observableRef,
      inExpType: false,
      pictures: false,
      saveKey: false,
    });
  }

  get account() {
    return this.accountItem?.name ?? '';
  }

  /** Something was entered that would be lost. */
  get hasChanges() {
    const { enableEdit, catId, amount, remark, pictures } = this;
    const isFilled = Boolean(catId || amount || remark);
    return enableEdit && (isFilled || pictures.docHasChanged);
  }

  /** What is missing for a save. */
  get refusal(): TextKey | undefined {
    if (!this.catId) {
      return this.inExpType === InExpType.INCOME ? 'hintIncomeType' : 'hintExpensesType';
    }
    if (!this.accountItem) return 'hintChooseAccount';
    return this.amount > 0 ? undefined : 'hintAmountAboveZero';
  }

  /** It is of the day on which the first of it is entered, unless that is a date. */
  private touch() {
    if (!this.isTouched) this.date = DateUtl.currentDate();
    this.isTouched = true;
  }

  change(fields: Partial<Pick<IncomeEditStore, 'date' | 'amount' | 'remark' | 'accountItem'>>) {
    this.touch();
    Object.assign(this, fields);
  }

  /** All but the category, which belongs to its kind. */
  takeOver({ date, accountItem, amount, company, ownerId, remark, isTouched }: IncomeEditStore) {
    Object.assign(this, { date, accountItem, amount, company, ownerId, remark, isTouched });
  }

  setCategory({ codeName, bizCode, flag }: ChosenCategory) {
    if (flag === 0) throw new Error(t('categoryIsStopped', { name: codeName }));
    this.touch();
    this.type = codeName;
    this.catId = bizCode;
    const usual = usualAccount();
    // What comes from the till to the bank would be back in the till.
    if (bizCode !== OWN_TRANSFER) this.accountItem ??= usual;
    else if (this.accountItem?.id === usual?.id) this.accountItem = undefined;
  }

  setOwner({ id, name }: { id: number; name: string }) {
    this.touch();
    this.ownerId = String(id);
    this.company = name;
  }

  async save(): Promise<void> {
    const { amount: money, catId, accountItem, date, ownerId, remark, pictures } = this;
    const { id: accountId, chanId } = accountItem ?? {};
    const typeId = PayTypes[chanId ?? 0] ?? 1;
    const isIncome = this.inExpType === InExpType.INCOME;
    const send = isIncome ? incomeExpenseApi.fetchSaveInBill : incomeExpenseApi.fetchSaveExpBill;
    const main = { proDate: date, ownerId, rem: remark, ...pictures.form };
    const bill = {
      details: [{ catId, money }],
      payways: [{ typeId, accountId, money, payFlag: 1, tallyType: 1 }],
    };
    const saveOrReplace = async (hashKey: string, savedId = this.arrivedId): Promise<unknown> => {
      if (!savedId) return send({ jsonParam: { ...bill, main: { ...main, hashKey } } });
      // An earlier form was saved without an answer, and no saved bill changes: this one replaces it.
      await this.takeBack(savedId);
      await this.saveKey.done();
      return this.save();
    };
    await this.saveKey.save(saveOrReplace, { text: moneyText(money) });
  }

  private async takeBack(id: number) {
    this.arrivedId = id;
    await voidInExpBill(inExpTypeNumber(this.inExpType), id);
    this.arrivedId = undefined;
  }

  /** It is of the other kind after all: nothing stays of what was sent as this one. */
  async giveWay() {
    const answer = this.saveKey.isInDoubt ? await this.saveKey.lostAnswer(true) : undefined;
    const id = answer?.data?.val ?? this.arrivedId;
    if (id) await this.takeBack(id);
  }

  checkFormer() {
    return this.saveKey.checkFormer();
  }

  async load(id: number) {
    const inExpType = this.inExpType === InExpType.INCOME ? 1 : 2;
    const { data } = await incomeExpenseApi.fetchInExpBillDetail({ jsonParam: { id, inExpType } });
    runInAction(() => this.show(data));
  }

  private show({ main, details: [detail], payways: [way] }: InExpBill) {
    // It keeps its day.
    this.isTouched = true;
    this.enableEdit = false;
    this.billNo = main.billNo;
    this.isVoided = main.flag === -1;
    this.date = String(main.proDate).slice(0, 10);
    this.setCategory({ codeName: detail.vxCaption?.catId ?? '', bizCode: detail.catId });
    const name = way?.vxCaption?.accountId ?? '';
    this.accountItem = { id: way?.accountId, name, chanId: 0 };
    this.amount = detail.money;
    this.setOwner({ id: main.ownerId, name: main.vxCaption?.ownerId ?? '' });
    this.remark = main.rem ?? '';
    this.pictures.load(main);
  }
}
