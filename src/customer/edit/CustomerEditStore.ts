import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { withConsent } from '../../bill/refund/withConsent';
import type { LunarDate } from '../../components/picker/lunarCalendar';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl, type DateValue } from '../../core/numbers/DateUtl';
import { divide, times } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { FormDraft } from '../../core/saving/FormDraft';
import { SaveKey } from '../../core/saving/SaveKey';
import { SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { CustomerQuery } from '../../db/CustomerQuery';
import { DbSyncCore } from '../../db/DbSyncCore';
import { StaffQuery } from '../../db/StaffQuery';
import { askToEndLevel } from '../askToEndLevel';
import { CustomerApiSvc, type Repetition } from '../CustomerApiSvc';
import { CustomerItem } from '../CustomerItem';
import { type CustomerFile, CustomerFileSvc } from '../file/CustomerFileSvc';
import {
  type BodySize,
  type BodySizes,
  type CustomerProperty,
  type CustomerViewConfig,
  lunarDateText,
  lunarText,
  shownProperties,
  splitProperties,
} from '../file/customerProperties';
import { isDiscountGoverned } from '../isDiscountGoverned';
import { likelyBirthday } from '../likelyBirthday';
import { genderText } from '../page/CustomerPageConfig';
import { CHOICES, type Choice } from '../page/partyChoices';
import { rechargeRight } from '../rechargeRight';
import { savedNumber } from '../savedNumber';
import { soughtParty } from '../soughtParty';
import { editorItems, type FormItem, type FormKey } from './editorItems';

/** What the server keeps of a field. */
export type FieldValue = string | number;

/** All that is known of a customer, by the names of his fields. */
interface KnownFields extends Partial<Record<string, unknown>> {
  id?: number;
  ver?: number;
}

/** What a field shows, and what the server gets for it. */
export interface ValuePair {
  showVal: string;
  serVal?: FieldValue;
}

/** Who already has the name or number, if somebody has. */
export interface CheckResult {
  result: boolean;
  data?: Repetition;
}

/** What the user has changed, as a draft keeps it. */
export interface CustomerEdits {
  edits: [FormKey, ValuePair][];
  properties: [string, FieldValue][];
}

const CUSTOMER = 2;
const TYPING_MS = 400;
const CHECK_TYPES: Partial<Record<FormKey, string>> = { userName: '1', mobile: '2' };

/** Some servers give fractions as text. */
const percentText = (fraction: unknown) =>
  Number(fraction) ? String(Math.round(times(Number(fraction), 10_000)) / 100) : '';

/** The fields whose values can be read as they are kept. */
const READABLE = ['userName', 'mobile', 'birthday', 'address', 'rem'];

const same = (text?: FieldValue | null) => ({ showVal: String(text ?? ''), serVal: text ?? '' });
const ofDay = (date: DateValue) => ({
  showVal: DateUtl.dateText(date),
  serVal: DateUtl.dateStr(date),
});
const may = (right: string) => PermissionSvc.hasPermission(right);

/** What the form shows of a saved customer. */
function shownFields({ userCust, address }: CustomerFile): [FormKey, ValuePair][] {
  const { vxCaption = {}, birthMd, birthday, discount } = userCust;
  const named = (key: 'rank' | 'priceType' | 'staffId' | 'referrerId') => ({
    showVal: vxCaption[key] ?? '',
    serVal: userCust[key],
  });
  return [
    ['userName', same(userCust.userName)],
    ['mobile', same(may(Features.customer.checkPhone) ? userCust.mobile : HIDDEN)],
    ['gender', { showVal: genderText(userCust.gender), serVal: userCust.gender }],
    ['birthday', birthday ? ofDay(birthday) : same('')],
    ['birthMd', { showVal: birthMd ? lunarText(birthMd) : '', serVal: birthMd }],
    ['birthLunarFlag', same(Number(userCust.birthLunarFlag ?? 0))],
    ['vipFlag', same(Number(userCust.vipFlag ?? 0))],
    ['openingMoney', same(userCust.openingMoney)],
    ['discount', { showVal: percentText(discount), serVal: discount }],
    ...(['rank', 'priceType', 'staffId', 'referrerId'] as const).map(
      (key): [FormKey, ValuePair] => [key, named(key)],
    ),
    ['address', same(address?.detailAddr)],
    ['rem', same(userCust.rem)],
  ];
}

/** A saved customer with everything that the form can change, by its names. */
function fieldsOf(file: CustomerFile): KnownFields {
  const shown = shownFields(file).map(([key, { serVal }]) => [key, serVal]);
  const own = (file.extProps ?? []).map(({ propName, propVal }) => [propName, propVal]);
  return { ...file.userCust, ...Object.fromEntries([...shown, ...own]) };
}

/** The form of a new customer, or of one who is changed. */
export class CustomerEditStore {
  /** The record as it is on the server; nothing while adding. */
  custItem?: CustomerFile = undefined;
  uiConfig?: CustomerViewConfig = undefined;

  /** What the user changed. Only this is sent, so that others keep what they changed meanwhile. */
  private readonly edits = observable.map<FormKey, ValuePair>({}, { deep: false });
  /** What he was searched for by. It is saved, and nobody is asked whether to give it up. */
  private sought: [FormKey, ValuePair][] = [];
  private readonly propertyEdits = observable.map<string, FieldValue>({}, { deep: false });
  /** Why a name or number can't be taken. */
  readonly faults = observable.map<FormKey, string>();

  private readonly choices = new Map<FormKey, Choice[]>();
  private readonly records = new NewestRequest();
  private readonly checks = { userName: new NewestRequest(), mobile: new NewestRequest() };
  private pause?: ReturnType<typeof setTimeout>;
  private readonly saveKey: SaveKey;
  /** All fields of a known customer as the user found them. */
  private opened: KnownFields = {};
  private readonly record = new SharedRecord<KnownFields, number>({
    send: (form, hashKey) => this.send(this.formData(undefined, form), hashKey),
    readAnew: async () => fieldsOf(await CustomerFileSvc.load(this.custId as number)),
    textOf: (field, form) => this.textOf(field, form),
  });
  readonly draft: FormDraft<CustomerEdits>;
  /** From the first try on he may be there already, and would count as somebody else. */
  private wasSent = false;

  /** `typed` was changed before, on a page that keeps it. */
  constructor(
    readonly custId?: number,
    typed?: CustomerEdits,
  ) {
    if (typed) this.takeUp(typed);
    this.saveKey = new SaveKey(custId ? undefined : 'customer');
    this.draft = new FormDraft(() => 'customer', {
      read: () => (this.hasChanges ? this.typed : undefined),
      write: (typed) => this.goOnWith(typed),
    });
    makeAutoObservable<
      CustomerEditStore,
      'choices' | 'records' | 'checks' | 'pause' | 'saveKey' | 'wasSent' | 'opened' | 'record'
    >(this, {
      custItem: observableRef,
      uiConfig: observableRef,
      faults: false,
      choices: false,
      records: false,
      checks: false,
      pause: false,
      saveKey: false,
      opened: false,
      record: false,
      draft: false,
      wasSent: false,
      loadCustDetails: false,
      follow: false,
    });
  }

  get isNew() {
    return !this.custId;
  }

  /** What wasn't loaded can't be saved. */
  get isReady() {
    return this.isNew || Boolean(this.custItem);
  }

  get hasChanges() {
    return this.edits.size > 0 || this.propertyEdits.size > 0;
  }

  private get changed(): Map<FormKey, ValuePair> {
    return new Map([...this.sought, ...this.edits]);
  }

  beginWith(text?: string) {
    const { name, phone } = soughtParty(text);
    this.sought = name ? [['userName', same(name)]] : phone ? [['mobile', same(phone)]] : [];
  }

  get typed(): CustomerEdits {
    return { edits: [...this.changed], properties: [...this.propertyEdits] };
  }

  /** The same for people: "王芳、身高168". */
  get typedText() {
    const named = [...this.propertyEdits].map(([key, value]) => {
      const name = this.properties.find((one) => one.key === key)?.name ?? '';
      return value ? `${name}${value}` : '';
    });
    const shown = [...this.edits.values()].map(({ showVal }) => showVal);
    return listed([...shown, ...named].filter(Boolean));
  }

  private takeUp({ edits, properties }: CustomerEdits) {
    this.sought = [];
    this.edits.replace(edits);
    this.propertyEdits.replace(properties);
  }

  private async goOnWith(typed: CustomerEdits) {
    this.takeUp(typed);
    this.wasSent = await this.saveKey.resume();
  }

  // --- What the form shows ---------------------------------------------------------------------

  private get loaded(): [FormKey, ValuePair][] {
    return this.custItem ? shownFields(this.custItem) : this.sought;
  }

  /** What the user changed over what is known. */
  get propsData(): Map<FormKey, ValuePair> {
    return new Map([...this.loaded, ...this.edits]);
  }

  /** The customer's sizes, and what else the shop notes of its customers. */
  get sizeDocData(): Map<string, FieldValue | undefined> {
    const { userCust = {}, extProps = [] } = this.custItem ?? {};
    const known = this.properties.map(
      ({ key }) => [key, (userCust as BodySizes)[key as BodySize]] as const,
    );
    const own = extProps.map(({ propName, propVal }) => [propName, propVal] as const);
    return new Map([...known, ...own, ...this.propertyEdits]);
  }

  get properties(): CustomerProperty[] {
    return shownProperties(this.uiConfig);
  }

  get forbidEditDiscount() {
    return !this.isNew && isDiscountGoverned();
  }

  private isOn(key: FormKey) {
    return Number(this.propsData.get(key)?.serVal) > 0;
  }

  get dataSource(): FormItem[] {
    const isLunar = this.isOn('birthLunarFlag');
    const isHidden: Partial<Record<FormKey, boolean>> = {
      birthday: isLunar,
      birthMd: !isLunar,
      discount: this.isNew && isDiscountGoverned(),
      initScore:
        !this.isNew ||
        !stores.commonStore.useScore ||
        !this.isOn('vipFlag') ||
        !may(Features.customer.adjustScore),
      balance: !this.isNew || !may(rechargeRight()),
      openingMoney: this.custItem?.userCust.openingMoney === undefined,
      // It counts for others, too.
      rank: !this.isOn('vipFlag') && !this.isOn('rank') && !this.edits.has('rank'),
    };
    const isClosed: Partial<Record<FormKey, boolean>> = {
      mobile: !this.isNew && !may(Features.customer.checkPhone),
      discount: this.forbidEditDiscount,
      rank: !may(Features.customer.editCustomerRank),
    };
    return editorItems
      .filter(({ key }) => !isHidden[key])
      .map((item) => ({
        ...item,
        enableEdit: !isClosed[item.key],
        ...(item.key === 'discount' &&
          isClosed.discount && { hintMessage: t('discountControlledByRechargeBalanceNoEdit') }),
      }));
  }

  // --- Loading ---------------------------------------------------------------------------------

  loadCustDetails = async () => {
    this.loadUIConfig();
    if (!this.custId) return;
    await this.records.apply(CustomerFileSvc.load(this.custId), (file) => {
      this.custItem = file;
      if (this.hasChanges) return;
      this.opened = fieldsOf(file);
      this.record.opened(this.opened);
    });
  };

  private loadUIConfig() {
    return loadInBackground(async () => {
      const view = await CustomerFileSvc.loadView(stores.commonStore.unitId as number);
      runInAction(() => {
        this.uiConfig = view;
      });
    });
  }

  /** Follows what others change, until the function that it gives is called. */
  follow() {
    const load = (event?: { from: string }) => {
      if (event?.from === 'edit') return;
      this.loadCustDetails().catch((error: Error) => kzlog(`客户编辑: ${error.message}`));
    };
    EventBus.on(EventTypes.SYNC_CUSTOMER, load);
    return () => {
      EventBus.off(EventTypes.SYNC_CUSTOMER, load);
      clearTimeout(this.pause);
    };
  }

  // --- Changing --------------------------------------------------------------------------------

  /** A field that was only looked at changes nothing. */
  setField({ key }: Pick<FormItem, 'key'>, showVal: string, serVal?: FieldValue) {
    const known = this.propsData.get(key);
    if ((known?.showVal ?? '') === showVal && String(known?.serVal ?? '') === String(serVal))
      return;
    this.edits.set(key, { showVal, serVal });
    this.faults.delete(key);
  }

  /** Takes a typed text, a switch's state or the index of a chosen option. */
  typeField(item: FormItem, value: string | number | boolean) {
    const { key, valueType } = item;
    const typed = String(value);
    if (valueType === 'switch') {
      this.setField(item, typed, Number(value));
    } else if (valueType === 'actionsheet') {
      const choice = this.choices.get(key)?.[Number(value)];
      if (choice) this.setField(item, choice.name, choice.value);
    } else if (key === 'discount') {
      // What is shown of a loaded discount may be rounded.
      if (typed === (this.propsData.get(key)?.showVal ?? '')) return;
      this.setField(item, typed, typed === '' ? 0 : divide(typed, 100));
    } else {
      const text = key === 'mobile' ? savedNumber(typed) : typed;
      this.setField(item, text, text);
    }
  }

  /** A member who has points stays one. */
  async switchMember(item: FormItem, isOn: boolean) {
    if (!isOn && this.custId && stores.commonStore.useScore) {
      const party = { traderKind: CUSTOMER, traderCap: CUSTOMER, traderId: this.custId };
      const { shopId } = stores.commonStore;
      const { data } = await CustomerApiSvc.fetchScoreAndBalance({ ...party, shopId });
      if (Number(data.score)) throw new Error(t('memberHasPoints'));
    }
    const level = this.propsData.get('rank');
    const mayEnd = may(Features.customer.editCustomerRank) && Number(level?.serVal) > 0;
    const endsLevel = !isOn && !this.isNew && mayEnd && (await askToEndLevel(level?.showVal ?? ''));
    runInAction(() => {
      this.typeField(item, isOn);
      if (endsLevel) this.setField({ key: 'rank' }, '', 0);
    });
  }

  updateProperty({ key }: CustomerProperty, value: FieldValue) {
    if (String(this.sizeDocData.get(key) ?? '') !== String(value)) {
      this.propertyEdits.set(key, value);
    }
  }

  /** A lunar birthday goes with the solar day of the birth. */
  updateBirthday(solarDate?: Date, lunarDate?: LunarDate) {
    if (!solarDate) return;
    this.edits.set('birthday', ofDay(solarDate));
    this.edits.set('birthLunarFlag', same(lunarDate ? 1 : 0));
    if (!lunarDate) return;
    const birthMd = lunarDateText(lunarDate);
    this.edits.set('birthMd', { showVal: lunarText(birthMd), serVal: birthMd });
  }

  /** The day with which the picker opens. */
  get birthDate() {
    const birthday = this.propsData.get('birthday')?.serVal;
    return birthday ? new Date(`${birthday}T00:00:00`) : likelyBirthday();
  }

  async optionsOf({ key }: FormItem): Promise<string[]> {
    let choices = this.choices.get(key);
    if (!choices) {
      choices = key === 'staffId' ? await staff() : ((await CHOICES[key]?.()) ?? []);
      this.choices.set(key, choices);
    }
    return choices.map(({ name }) => name);
  }

  // --- Checking and saving ---------------------------------------------------------------------

  /** Somebody who hesitates over a name or number hears that it is taken before he goes on. */
  watch(item: FormItem, text: string) {
    clearTimeout(this.pause);
    this.faults.delete(item.key);
    this.pause = setTimeout(() => {
      this.findRepetition(item, text).catch(() => undefined);
    }, TYPING_MS);
  }

  /** Whether somebody else has the name or number; says so at the field. */
  async findRepetition({ key }: Pick<FormItem, 'key'>, checkToken: string) {
    if (key !== 'userName' && key !== 'mobile') return undefined;
    clearTimeout(this.pause);
    const token = checkToken.trim();
    const requests = this.checks[key];
    if (!token || this.wasSent) {
      requests.drop();
      this.faults.delete(key);
      return undefined;
    }
    let found: Repetition | undefined;
    const asked = { checkType: CHECK_TYPES[key], curId: this.custId, checkToken: token };
    await requests.apply(CustomerApiSvc.customerUniquenessCheck(asked), ({ data }) => {
      found = data;
      if (data.flag) this.faults.set(key, data.msg ?? '');
      else this.faults.delete(key);
    });
    return found;
  }

  /** Whether somebody has what the new one was looked for by. */
  async findSought() {
    const [sought] = this.sought;
    return sought && this.findRepetition({ key: sought[0] }, String(sought[1].serVal));
  }

  private typedFault({ key, checkHandler }: FormItem) {
    const edited = this.changed.get(key);
    return edited && checkHandler?.(edited.showVal);
  }

  /** What stands below the field. What was typed stays, and nothing is saved until it is put right. */
  faultOf(item: FormItem) {
    return this.typedFault(item) ?? this.faults.get(item.key);
  }

  async check(): Promise<CheckResult> {
    const name = String(this.propsData.get('userName')?.serVal ?? '').trim();
    if (!name) throw new Error(t('pleaseSetName'));
    const fault = editorItems.map((item) => this.typedFault(item)).find(Boolean);
    if (fault) throw new Error(fault);
    const keys: FormKey[] =
      stores.commonStore.businessParams.name_allow_repeat === '1'
        ? ['mobile']
        : ['userName', 'mobile'];
    // What he had before was checked when he got it.
    for (const key of keys.filter((one) => this.changed.has(one))) {
      const data = await this.findRepetition({ key }, String(this.changed.get(key)?.serVal));
      if (data?.flag) return { result: false, data };
    }
    return { result: true };
  }

  /**
   * What was changed. After a lost answer it goes over the record that was saved. `merged` has the values
   * where others changed the same.
   */
  formData(savedId?: number, merged?: KnownFields) {
    const id = this.custId ?? savedId;
    const isMember = this.isOn('vipFlag');
    const changed = [...this.changed].filter(
      ([key]) => isMember || (key !== 'initScore' && (key !== 'rank' || !this.isNew)),
    );
    const { address, ...fields }: KnownFields = Object.fromEntries(
      changed.map(([key, { serVal }]) => [key, merged ? merged[key] : serVal]),
    );
    const properties = [...this.propertyEdits].map(([key, value]): [string, unknown] => [
      key,
      merged ? merged[key] : value,
    ]);
    const { sizes, extProps } = splitProperties(properties);
    return {
      // Another form than the first one needs a name of its own.
      ...(savedId && { id: savedId }),
      userCust: {
        ...fields,
        ...sizes,
        ...(id ? { id } : { shopId: stores.commonStore.shopId }),
        ...(merged && { ver: merged.ver }),
        capability: CUSTOMER,
      },
      ...(address !== undefined && { address: { detailAddr: address } }),
      extProps,
    };
  }

  private async send(
    form: ReturnType<CustomerEditStore['formData']>,
    hashKey: string,
  ): Promise<number> {
    this.wasSent = true;
    const { data } = await withConsent((consent) =>
      CustomerApiSvc.saveCustomer({ jsonParam: { ...form, hashKey, consent } }),
    );
    return data.val;
  }

  private get typedRecord(): KnownFields {
    const edits = [...this.edits].map(([key, { serVal }]) => [key, serVal]);
    return { ...this.opened, ...Object.fromEntries([...edits, ...this.propertyEdits]) };
  }

  private textOf(field: string, form: KnownFields) {
    const title = editorItems.find(({ key }) => key === field)?.title;
    if (!title) return this.properties.find(({ key }) => key === field)?.name;
    return READABLE.includes(field) ? { name: t(title), value: form[field] } : t(title);
  }

  /** Gives the saved customer as bills and pickers know him. */
  async save(): Promise<CustomerItem> {
    const id = this.isNew
      ? await this.saveKey.save((hashKey, savedId) => this.send(this.formData(savedId), hashKey))
      : await this.record.save(this.typedRecord);
    const typed = this.propsData;
    runInAction(() => this.forgetEdits());
    const known = await syncedCustomer(id).catch(() => undefined);
    EventBus.emit(EventTypes.SYNC_CUSTOMER, { from: 'edit' });
    if (known) return known;
    // He is saved, and the device will hear of him later.
    const of = (key: FormKey) => typed.get(key)?.serVal;
    const numberOf = (key: FormKey) => of(key) as number | undefined;
    return new CustomerItem({
      id,
      name: String(of('userName')),
      mobile: String(of('mobile') ?? ''),
      discount: numberOf('discount'),
      rank: numberOf('rank'),
      priceType: of('priceType'),
    });
  }

  /** A customer of another shop belongs to this one too, in place of whoever was being typed in. */
  async syncCustToCurrShop(custId: number): Promise<CustomerItem> {
    await CustomerApiSvc.syncCustToCurrShop({ id: custId });
    const customer = await syncedCustomer(custId);
    if (!customer) throw new Error(t('noCusInfoInCurrentShop'));
    runInAction(() => this.forgetEdits());
    return customer;
  }

  private forgetEdits() {
    this.sought = [];
    this.edits.clear();
    this.propertyEdits.clear();
    this.wasSent = false;
  }
}

/** Bills and search know the customers that are on the device. */
async function syncedCustomer(id: number) {
  await DbSyncCore.syncDataWithType('sc_user_cust');
  const customer = await CustomerQuery.getCustomerWithID(id);
  return customer && CustomerItem.ofCustomer(customer);
}

async function staff(): Promise<Choice[]> {
  const people = await StaffQuery.getStaffItems();
  const nobody = { name: t('none'), value: 0 };
  return [...people.map(({ id, userName }) => ({ name: userName, value: id })), nobody];
}
