/*
 * Makes the rows of a customer's page from his record and turns them back into what is sent. Mode,
 * rights and shop settings decide which rows there are and which are closed. Most changes wait in
 * the rows for the save, but for an existing customer the switches for membership and use are sent
 * at once. After those the record is read again, announced to other pages by an event and taken
 * over here.
 */
import { runInAction } from 'mobx';
import { DeviceEventEmitter } from 'react-native';
import { stopping, withConsent } from '../../bill/refund/withConsent';
import { lunarCalendar } from '../../components/picker/lunarCalendar';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { times } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { CustomerQuery } from '../../db/CustomerQuery';
import { DbSyncCore } from '../../db/DbSyncCore';
import { askToEndLevel } from '../askToEndLevel';
import { CustomerApiSvc, type Party } from '../CustomerApiSvc';
import { CustomerItem } from '../CustomerItem';
import { customerMoneyInWords } from '../customerMoney';
import type { CustomerEdits } from '../edit/CustomerEditStore';
import { splitProperties } from '../file/customerProperties';
import { isDiscountGoverned } from '../isDiscountGoverned';
import { PartyChangeEvents } from '../PartyChangeEvents';
import { PartyPageMode } from '../PartyPageMode';
import { rechargeRight } from '../rechargeRight';
import { ConfigItem } from './ConfigItem';
import { formatDiscount, formatOpening, formatPhone, formatPoints } from './formatters';
import {
  type PartyForm,
  PartyPageConfig,
  type SaveName,
  type TypedRow,
  type UniqueCheck,
} from './PartyPageConfig';

/** Stands for no price type of his own. */
export const PriceTypeDefaultValue = 0;

const TITLES: Record<PartyPageMode, TextKey> = {
  [PartyPageMode.detail]: 'customerDetail',
  [PartyPageMode.edit]: 'editCustomer',
  [PartyPageMode.add]: 'addCustomer',
};

/** A record keeps its own fraction: shown without decimals, 97.5 % would be saved as 98 %. */
function percent(given: unknown) {
  const fraction = Number(given);
  // Missing, zero and unreadable discounts all show an empty field and count as 0.
  if (!fraction) return { value: '', paramValue: 0 };
  // 0.975 times 100 is 97.5, which the formatter turns into the text to show, while paramValue
  // stays 0.975. Only typing replaces the fraction.
  const shown = formatDiscount(String(times(fraction, 100)));
  return { value: 'value' in shown ? shown.value : '', paramValue: fraction };
}

const may = (right: string) => PermissionSvc.hasPermission(right);

function birthday(model?: Party) {
  // Lunar needs both the flag and a lunar date; with the flag alone the solar birthday is shown.
  const isLunar = Number(model?.birthLunarFlag) === 1 && Boolean(model?.birthMd);
  const value = (isLunar ? model?.birthMd : model?.birthday) ?? '';
  return new ConfigItem({ key: 'birthday', title: 'birthday', kind: 'birthday', value, isLunar });
}

/** What was changed on the page behind "more". */
function typedFields({ edits, properties }: CustomerEdits): PartyForm {
  // Sizes become fields of their own, the other properties stay a list. An empty list is left out
  // altogether, so it isn't sent as a change.
  const { sizes, extProps } = splitProperties(properties);
  const chosen = edits.map(([key, { serVal }]) => [key, serVal]);
  return { ...Object.fromEntries(chosen), ...sizes, ...(extProps.length > 0 && { extProps }) };
}

/** The page of a customer. */
export class CustomerPageConfig extends PartyPageConfig {
  constructor(subType: PartyPageMode, model?: Party) {
    super(subType, model);
    this.setModel(model);
  }

  get title() {
    return TITLES[this.subType];
  }

  protected rowsFor(model?: Party): ConfigItem[] {
    // Without the right an existing customer's number is masked and its row closed. A closed row
    // isn't typed in and so stays untouched, which keeps the mask from being sent as his number.
    // Somebody new has no number to hide.
    const seesPhone = !model || may(Features.customer.checkPhone);
    const unique = (checkType: 1 | 2) => ({ checkType, isRepeat: false, msg: '' });
    const discount = percent(model?.discount);
    const isClosed = !this.isEditable;
    // A new customer gets rows for starting values where an existing one has his figures. "More"
    // needs a form that can be edited, and the switch for use also needs a record.
    const rows = [
      new ConfigItem({
        key: 'userName',
        title: 'personName',
        isRequired: true,
        maxLength: 50,
        isClosed,
        value: model?.userName,
        placeholder: 'inputName',
        unique: unique(1),
      }),
      new ConfigItem({
        key: 'mobile',
        title: 'phone',
        format: formatPhone,
        type: 'phone',
        maxLength: 50,
        value: seesPhone ? model?.mobile : HIDDEN,
        placeholder: 'inputMobile',
        unique: unique(2),
        isClosed: isClosed || !seesPhone,
      }),
      new ConfigItem({
        key: 'gender',
        title: 'gender',
        kind: 'choice',
        isClosed,
        value: genderText(model?.gender),
        paramValue: model?.gender ?? 0,
      }),
      birthday(model),
      new ConfigItem({
        key: 'vipFlag',
        title: 'member',
        kind: 'switch',
        isClosed,
        paramValue: Number(model?.vipFlag ?? 0),
      }),
      ...(model ? this.figures(model) : this.openings()),
      new ConfigItem({
        key: 'rank',
        title: 'vipRank',
        kind: 'choice',
        value: model?.vxCaption?.rank,
        paramValue: model?.rank ?? 0,
        isClosed: isClosed || !may(Features.customer.editCustomerRank),
      }),
      new ConfigItem({
        key: 'discount',
        title: 'discount',
        format: formatDiscount,
        type: 'num',
        ...discount,
        unit: '%',
        isClosed: isClosed || isDiscountGoverned(),
      }),
      new ConfigItem({
        key: 'priceType',
        title: 'priceType',
        kind: 'choice',
        isClosed,
        value: priceTypeName(model?.priceType),
        paramValue: model?.priceType ?? PriceTypeDefaultValue,
      }),
      new ConfigItem({
        key: 'addrId',
        title: 'address',
        maxLength: 200,
        isClosed,
        value: model?.vxCaption?.addrId,
        placeholder: 'pleaseInputAddress',
      }),
      ...(this.isEditable
        ? [
            new ConfigItem({
              key: 'more',
              title: 'more',
              kind: 'choice',
              placeholder: 'moreOfCustomer',
            }),
          ]
        : []),
      new ConfigItem({
        key: 'rem',
        title: 'remark',
        kind: 'remark',
        value: model?.rem,
        isClosed,
      }),
      ...(model && this.isEditable
        ? [
            new ConfigItem({
              key: 'flag',
              title: 'isInUse',
              kind: 'switch',
              paramValue: model.flag,
            }),
          ]
        : []),
    ];
    return rows;
  }

  /** Starting values belong to a new customer only, and to who may give them later too. */
  private openings() {
    // Closed at first, because a new customer isn't a member yet; followMember opens it with the
    // switch.
    const points = new ConfigItem({
      key: 'initScore',
      title: 'initPoints',
      format: formatPoints,
      type: 'num',
      placeholder: 'inputStartScore',
      isClosed: true,
    });
    const balance = new ConfigItem({
      key: 'balance',
      title: 'startBalance',
      format: formatOpening,
      type: 'num',
      placeholder: 'pleaseInputStartBalance',
    });
    // The points need both the shop's setting and the right, the balance only its right. Either
    // row can be missing, so whoever looks for one must expect none.
    return [
      ...(stores.commonStore.useScore && may(Features.customer.adjustScore) ? [points] : []),
      ...(may(rechargeRight()) ? [balance] : []),
    ];
  }

  /**
   * These rows are for reading only. A missing score counts as 0, and the points are left out
   * where the shop doesn't use them.
   */
  private figures({ score = 0, ...held }: Party) {
    const closed = { isClosed: true } as const;
    return [
      ...(stores.commonStore.useScore
        ? [new ConfigItem({ key: 'score', title: 'score', value: String(score), ...closed })]
        : []),
      new ConfigItem({
        key: 'ownBalance',
        title: 'balance',
        ...closed,
        value: customerMoneyInWords(held),
      }),
      ...this.correctableOpening(held),
    ];
  }

  /** Members alone have points. */
  private followMember(points: Partial<ConfigItem> = {}) {
    // Opens or closes the row for starting points by the state of the member switch. Given points
    // replace the typed ones; without them only the closing changes. Does nothing where the row is
    // missing.
    const isMember = Boolean(this.getItemForKey('vipFlag')?.paramValue);
    const item = this.getItemForKey('initScore');
    runInAction(() => {
      if (item) Object.assign(item, points, { isClosed: !isMember });
    });
  }

  /**
   * The rows must be restored first: the member switch among them decides whether the points can
   * be typed.
   */
  protected override goOnWith(typed: TypedRow[]) {
    const resumed = super.goOnWith(typed);
    this.followMember();
    return resumed;
  }

  /** Gives the text key of why the switch went back. */
  async switchMember(item: ConfigItem, isOn: boolean): Promise<TextKey | undefined> {
    // Nothing is sent for somebody new; the switch goes out with the save. Starting points are
    // emptied at each switching, so none stay behind for somebody who is no member.
    if (this.isNew) {
      item.setSwitch(isOn);
      this.followMember({ value: '', paramValue: 0 });
      return;
    }
    // Answers before anything is changed or sent: with points left, membership can't end.
    if (!isOn && stores.commonStore.useScore && Number(this.model?.score)) return 'memberHasPoints';
    const { rank, vxCaption } = this.model ?? {};
    // The question about the level comes only when membership ends, he has a level and the user
    // may change levels.
    const mayEnd = !isOn && Number(rank) > 0 && may(Features.customer.editCustomerRank);
    const endsLevel = mayEnd && (await askToEndLevel(vxCaption?.rank ?? ''));
    // With rank 2, switching off sends vipFlag 0, and rank 0 beside it only if the level is to end
    // as well.
    const change = { vipFlag: Number(isOn), ...(endsLevel && { rank: 0 }) };
    await this.sendAtOnce(item, isOn, () =>
      CustomerApiSvc.saveCustomer({
        jsonParam: { userCust: { id: this.model?.id, ...change } },
        hashKey: [this.model?.id, 'vipFlag', Date.now()].join(),
      }),
    );
  }

  /** In or out of use, at once. */
  switchUse(item: ConfigItem, isOn: boolean) {
    // Only taking out of use is wrapped in stopping. In both directions sendAtOnce puts the switch
    // back if the call fails.
    const change = isOn ? CustomerApiSvc.enableCustomer : stopping(CustomerApiSvc.disableCustomer);
    return this.sendAtOnce(item, isOn, () => change({ id: this.model?.id }));
  }

  protected async syncCustToCurrShop(id: number) {
    await CustomerApiSvc.syncCustToCurrShop({ id });
    // Has to be waited for: the next step reads the customer from the local database, where he
    // appears only through this sync.
    await DbSyncCore.syncDataWithType('sc_user_cust', true);
    const customer = await CustomerQuery.getCustomerWithID(id);
    if (!customer) throw new Error(t('noCusInfoInCurrentShop'));
    // The caller gets the local record without waiting for the fresh one, which needs the id since
    // this page has no record of him.
    loadInBackground(() => this.updateModel(id));
    return CustomerItem.ofCustomer(customer);
  }

  async updateModel(id = this.model?.id) {
    // Brings the local table up to date on the side. A failure is ignored, as this page is filled
    // from the list call below.
    DbSyncCore.syncDataWithType('sc_user_cust', true).catch(() => undefined);
    const page = { wrapper: true, pageSize: 1, pageNo: 1, includeBalance: true };
    const { data } = await CustomerApiSvc.fetchCustomerList({ ...page, jsonParam: { id } });
    const [customer] = data.rows ?? [];
    // With no row the page keeps the record it has, and nobody is told of a change.
    if (!customer) return;
    DeviceEventEmitter.emit(PartyChangeEvents.customerDidChanged, customer);
    // A page for somebody new keeps its typed rows, even when the record read is that of a
    // customer who was just joined.
    if (!this.isNew) this.setModel(customer);
  }

  protected checkUnique(params: UniqueCheck) {
    return CustomerApiSvc.customerUniquenessCheck(params);
  }

  protected async send(form: PartyForm, id: number | undefined, save: SaveName) {
    // The address and the other properties go beside userCust, not in it, so they are taken out
    // here.
    const { addrId, extProps, ...userCust } = form;
    // With an id the record is changed, without one it is created in the current shop. An address
    // that was emptied is still sent, as an empty text; only one that isn't in the form is left
    // out.
    const jsonParam = {
      userCust: {
        ...userCust,
        ...(id ? { id } : { shopId: stores.commonStore.shopId }),
        capability: this.model?.capability ?? 2,
      },
      ...(addrId !== undefined && { address: { detailAddr: addrId } }),
      ...(extProps && { extProps }),
      ...save,
    };
    // The data is put together once, outside, so the consent is all that is added when withConsent
    // makes the call.
    const { data } = await withConsent((consent) =>
      CustomerApiSvc.saveCustomer({ jsonParam: { ...jsonParam, consent } }),
    );
    return data.val;
  }

  /**
   * Only what was changed: others keep what they changed meanwhile. A lunar birthday goes with the
   * solar day of his birth.
   */
  protected override formOf(items: ConfigItem[]) {
    const changed = items.filter(({ isTouched }) => this.isNew || isTouched);
    // "More" holds edits and not a value of its own, so it is replaced by the fields they stand
    // for. Untouched on a new customer it is empty and adds nothing.
    const { more, ...fields } = super.formOf(changed);
    const form = { ...fields, ...(more && typedFields(more)) };
    const item = changed.find(({ key }) => key === 'birthday');
    // An existing customer's birthday that wasn't touched adds no field, so the saved one stays.
    if (!item) return form;
    // A solar or emptied birthday also clears the lunar fields; otherwise an old lunar date would
    // be left beside it.
    if (!item.isLunar || !item.value) return { ...form, birthMd: '', birthLunarFlag: 0 };
    // "1990-1-5" gives 1990, 1 and 5. birthday gets the solar day of that, birthMd keeps the text
    // as it is.
    const [year, month, day] = lunarParts(item.value);
    const solar = DateUtl.dateStr(lunarCalendar.toSolar([year, month, day]));
    return { ...form, birthday: solar, birthMd: item.value, birthLunarFlag: 1 };
  }

  /**
   * The form may hold changed fields only, so the record fills in the rest; where both have a
   * field, the form wins.
   */
  protected itemOf(id: number, form: PartyForm) {
    const {
      userName,
      mobile = '',
      balance,
      discount,
      priceType,
      rank,
    } = { ...this.model, ...form };
    return new CustomerItem({ id, name: userName, mobile, balance, discount, priceType, rank });
  }

  private async sendAtOnce(item: ConfigItem, isOn: boolean, change: () => Promise<unknown>) {
    // Kept from before the switch is moved, to put both back if the change fails.
    const { paramValue, isTouched } = item;
    item.setSwitch(isOn);
    try {
      await change();
      // The change is saved already, so the row mustn't count as typed: it would be sent again
      // with the next save and would not follow the fresh record.
      item.isTouched = isTouched;
      // A failed reading is swallowed on purpose of order: the change itself went through, and an
      // error here would reach the catch and turn the switch back.
      await this.updateModel().catch(() => undefined);
    } catch (error) {
      // Puts the switch back as it was and passes the error on, so the caller can show it.
      runInAction(() => Object.assign(item, { paramValue, isTouched }));
      throw error;
    }
  }
}

/** "1990-1-5"; a leap month has a minus of its own. */
export function lunarParts(text: string): [number, number, number] {
  // In "1990--6-5" the first dash divides and the second belongs to the month, which gives 1990,
  // -6 and 5. Text of another form gives NaN three times.
  const [, year, month, day] = /^(\d+)-(-?\d+)-(\d+)$/.exec(text) ?? [];
  return [Number(year), Number(month), Number(day)];
}

/**
 * Codes other than 1 and 2 give an empty text. The words are looked up at each call, not once at
 * loading.
 */
export const genderText = (gender: unknown) =>
  ({ 1: t('male'), 2: t('female') })[Number(gender) as 1 | 2] ?? '';

/**
 * Codes are compared as numbers, so "3" finds 3. One that isn't in the list gives an empty text.
 */
export const priceTypeName = (code: unknown) =>
  stores.priceTypeStore.availablePriceList.find(({ codeValue }) => codeValue === Number(code))
    ?.codeName ?? '';
