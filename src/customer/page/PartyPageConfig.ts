import { action, computed, makeObservable, observableRef, runInAction } from 'mobx';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { FormDraft } from '../../core/saving/FormDraft';
import { SaveKey } from '../../core/saving/SaveKey';
import { type TextKey, t } from '../../core/texts/i18n';
import type { PriceRates } from '../../goods/prices/PriceRates';
import { isCancel } from '../../net/isCancel';
import type { Party, Repetition } from '../CustomerApiSvc';
import type { CustomerItem } from '../CustomerItem';
import type { CustomerEdits, FieldValue } from '../edit/CustomerEditStore';
import { PartyPageMode } from '../PartyPageMode';
import { soughtParty } from '../soughtParty';
import { ConfigItem } from './ConfigItem';
import { formatBalance } from './formatters';

const TYPING_MS = 400;

/** Everybody's number counts as taken while it is only half typed, so a check waits for a pause. */
interface Check {
  text: string;
  timer?: ReturnType<typeof setTimeout>;
  requests: NewestRequest;
}

/** Names a save. One that goes over a record which had arrived without an answer has its id too. */
export interface SaveName {
  hashKey: string;
  id?: number;
}

/** What the rows send, by their names. */
export interface PartyForm {
  userName?: string;
  name?: string;
  mobile?: string;
  telephone?: string;
  balance?: number | string;
  openingMoney?: number | string;
  discount?: number;
  priceType?: number;
  rank?: number;
  code?: string;
  addrId?: string;
  /** How goods of the supplier are priced. */
  calcPriceConfig?: PriceRates;
  /** What stands on the customer's second page. */
  more?: CustomerEdits;
  extProps?: { propName: string; propVal: FieldValue }[];
}

/** Asks whether somebody else has a name or number. */
export interface UniqueCheck {
  checkType?: 1 | 2;
  curId?: number;
  checkToken: string;
}

export type TypedRow = Pick<ConfigItem, 'key' | 'value' | 'paramValue' | 'isLunar'>;

/** What the page of a customer or supplier shows, asks and saves: to read, to change, or for a new one. */
export abstract class PartyPageConfig {
  items: ConfigItem[] = [];
  model?: Party;

  /** Of a new one. */
  readonly draft = new FormDraft<TypedRow[]>(() => this.title, {
    read: () => (this.hasChanges ? this.typed : undefined),
    write: (typed) => this.goOnWith(typed),
  });
  private readonly checks = new Map<string, Check>();
  private readonly saveKey = new SaveKey(() => (this.model?.id ? undefined : this.title));

  constructor(
    readonly subType: PartyPageMode,
    model?: Party,
  ) {
    this.model = model;
    makeObservable<PartyPageConfig, 'take'>(this, {
      items: observableRef,
      model: observableRef,
      hasChanges: computed,
      joinable: computed,
      setModel: action,
      take: action,
    });
  }

  abstract readonly title: TextKey;

  /** The rows for a record, or for a new one. */
  protected abstract rowsFor(model?: Party): ConfigItem[];
  protected abstract checkUnique(params: UniqueCheck): Promise<{ data: Repetition }>;
  protected abstract send(form: PartyForm, id: number | undefined, save: SaveName): Promise<number>;
  protected abstract itemOf(id: number, form: PartyForm): CustomerItem;
  /** Reads the record again after it has changed, and tells everybody. */
  abstract updateModel(id?: number): Promise<void>;
  protected abstract syncCustToCurrShop(id: number): Promise<CustomerItem>;

  get isNew() {
    return this.subType === PartyPageMode.add;
  }

  get isEditable() {
    return this.subType !== PartyPageMode.detail;
  }

  get hasChanges() {
    return this.isEditable && this.items.some(({ isTouched }) => isTouched);
  }

  /** Somebody of another shop, or who was stopped, who has the name or number that was typed. */
  get joinable() {
    return this.items.find(({ unique }) => unique?.isRepeat && unique.joinId)?.unique;
  }

  /** What he owed or had when he was entered, where it can be corrected. */
  protected correctableOpening({ openingMoney }: Pick<Party, 'openingMoney'> = {}) {
    if (!this.isEditable || openingMoney === undefined) return [];
    return [
      new ConfigItem({
        key: 'openingMoney',
        title: 'startBalance',
        format: formatBalance,
        type: 'num',
        value: String(openingMoney),
        paramValue: openingMoney,
        placeholder: 'pleaseInputStartBalance',
      }),
    ];
  }

  private get typed(): TypedRow[] {
    return this.items
      .filter(({ isTouched }) => isTouched)
      .map(({ key, value, paramValue, isLunar }) => ({ key, value, paramValue, isLunar }));
  }

  protected goOnWith(typed: TypedRow[]) {
    // It can be somebody else than who was searched for.
    runInAction(() => {
      if (this.isNew) this.items = this.rowsFor();
    });
    for (const { key, ...fields } of typed) this.getItemForKey(key)?.restore(fields);
    return this.saveKey.resume();
  }

  getItemForKey(key: string) {
    return this.items.find((item) => item.key === key);
  }

  /** A fresh record fills the rows that the user hasn't changed. */
  setModel(model?: Party) {
    this.model = model;
    const fresh = this.rowsFor(model);
    this.items = fresh.map((row) => {
      const known = this.getItemForKey(row.key);
      if (known?.kind !== row.kind) return row;
      known.follow(row);
      return known;
    });
  }

  /** What a new one was searched for by stands there, and nobody is asked whether to give it up. */
  beginWith(text?: string) {
    const { name, phone } = soughtParty(text);
    const rows = { userName: name, name, mobile: phone, telephone: phone };
    for (const item of this.items) {
      const value = rows[item.key as keyof typeof rows];
      if (!value) continue;
      Object.assign(item, { value, paramValue: value });
      this.watch(item, value);
    }
  }

  /** Takes a typed text, or notes why it can't be taken. */
  type(item: ConfigItem, text: string) {
    // A field that was only looked at changes nothing: what it shows may be rounded.
    if (text === item.value && !item.refusal) return;
    const formatted = item.options.format?.(text) ?? { value: text, paramValue: text };
    if ('message' in formatted) return item.refuse(formatted.message);
    item.set(formatted.value, formatted.paramValue);
    this.watch(item, text);
  }

  /** Looks, while a text is being typed, whether somebody else has it. */
  watch(item: ConfigItem, text: string) {
    if (!item.unique) return;
    const formatted = item.options.format?.(text) ?? { value: text };
    this.checkLater(item, 'value' in formatted ? formatted.value.trim() : '');
  }

  /** Gives the saved party; a repeated try after a lost answer is the same save. */
  async save(): Promise<CustomerItem> {
    const refusal = this.items.find((item) => item.refusal)?.refusal;
    if (refusal) throw new Error(refusal);
    const missing = this.items.find((item) => item.options.isRequired && item.isEmpty);
    if (missing) throw new Error(t('pleaseSet') + t(missing.title));
    const form = this.formOf(
      this.items.filter(({ isClosed, kind }) => !isClosed && kind !== 'link'),
    );
    const id = await this.saveKey.save((hashKey, savedId) =>
      this.send(form, this.model?.id ?? savedId, { hashKey, ...(savedId && { id: savedId }) }),
    );
    runInAction(() => this.take());
    // The party is saved, whatever becomes of reading him again.
    this.readSaved(id);
    return this.itemOf(id, form);
  }

  protected async readSaved(id: number) {
    try {
      await this.updateModel(id);
    } catch (error) {
      kzlog(`kzerror:updateModel:${(error as Error).message}`);
      if (!isCancel(error)) this.onNotRead(id);
    }
  }

  /** The saved party couldn't be read, and pages still show what he was before. */
  protected onNotRead(_id: number) {}

  /** Somebody of another shop belongs to this one too, in place of whoever was being typed in. */
  async join(id: number): Promise<CustomerItem> {
    const party = await this.syncCustToCurrShop(id);
    runInAction(() => this.take());
    return party;
  }

  /** Reads the balance again whenever it may be another one; gives what ends it. */
  followMoney() {
    return onMoneyMoved(() => {
      if (!this.isNew) loadInBackground(() => this.updateModel());
    });
  }

  stopObserver() {
    for (const { timer, requests } of this.checks.values()) {
      clearTimeout(timer);
      requests.drop();
    }
  }

  protected formOf(items: ConfigItem[]): PartyForm {
    return Object.fromEntries(items.map(({ key, paramValue }) => [key, paramValue]));
  }

  private take() {
    for (const item of this.items) Object.assign(item, { isTouched: false, refusal: undefined });
  }

  private checkLater(item: ConfigItem, text: string) {
    const check: Check = this.checks.get(item.key) ?? { text: '', requests: new NewestRequest() };
    if (check.text === text) return;
    this.checks.set(item.key, check);
    check.text = text;
    clearTimeout(check.timer);
    check.requests.drop();
    item.setUnique({ isRepeat: false, msg: '' });
    if (text) check.timer = setTimeout(() => this.check(item, check), TYPING_MS);
  }

  private check(item: ConfigItem, { requests, text }: Check) {
    const { checkType } = item.unique ?? {};
    requests
      .apply(
        this.checkUnique({ checkType, curId: this.model?.id, checkToken: text }),
        ({ data }) => {
          // Who is known already can't become somebody else.
          const mayJoin = this.isNew && data.allowJoin === 1;
          const joinId = mayJoin ? (data.custId ?? data.suppId) : undefined;
          const isRepeat = data.flag === 1;
          const isStopped = data.isStopped === 1;
          item.setUnique({ isRepeat, msg: isRepeat ? (data.msg ?? '') : '', joinId, isStopped });
        },
      )
      .catch(() => undefined);
  }
}
