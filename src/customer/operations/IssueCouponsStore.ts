import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { isListReadSkipped } from '../../components/list/listRead';
import { DateUtl } from '../../core/numbers/DateUtl';
import { saveStep } from '../../core/saving/saveStep';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { Coupon } from '../../marketing/coupons/Coupon';
import { CouponApi } from '../../marketing/coupons/CouponApi';
import type { CouponChoice } from '../../marketing/coupons/choosing/CommonSelectCouponsStore';
import { tellCouponsChanged } from '../../marketing/coupons/tellCouponsChanged';
import { ALREADY_SAVED } from '../../net/alreadySaved';
import type { KZError } from '../../net/KZError';
import { type Customer, CustomerApiSvc, type SmsTemplate } from '../CustomerApiSvc';
import { hasCard } from '../card/hasCard';
import type { CustomerOpeDetailStore } from './CustomerOpeDetailStore';
import { smsCount } from './smsCount';

const MOST = 99;

/** What everybody in a crowd gets: coupons, and a text message if the shop wants to. */
export class IssueCouponsStore {
  choice: CouponChoice[] = [];
  msgNotiState = false;
  templateModel?: SmsTemplate = undefined;
  smsSign = '';
  availableBal = 0;
  /** The day on which the message goes; at once without one. */
  dateStr = '';
  isSent = false;

  /** Who gets them by name, where that isn't the whole crowd: nobody until it is known. */
  receivers?: Customer[] = [];

  /** In some shops coupons are a matter of members with a card. */
  readonly couponsNeedVip = stores.commonStore.businessParams.rofa_coupon_owner_mode !== '1';

  constructor(readonly crowd: CustomerOpeDetailStore) {
    makeAutoObservable(this, {
      crowd: false,
      choice: observableRef,
      templateModel: observableRef,
      receivers: observableRef,
    });
  }

  get count() {
    return this.receivers?.length ?? this.crowd.customerNumber;
  }

  private get mobiles() {
    return this.receivers?.filter(({ mobile }) => mobile).length ?? this.crowd.hasMobileNum;
  }

  get hasChanges() {
    return !this.isSent && this.choice.length > 0;
  }

  get smsEstimateNum() {
    const { content } = this.templateModel ?? {};
    return smsCount(content, this.smsSign) * this.mobiles;
  }

  get lacksCredit() {
    return this.msgNotiState && this.smsEstimateNum > this.availableBal;
  }

  handleCouponsSelect(choice: CouponChoice[]) {
    this.choice = choice;
  }

  /** None takes the coupon out. */
  setNum({ id }: Coupon, num: number) {
    this.choice = this.choice
      .map((one) => (one.coupons.id === id ? { ...one, num: Math.min(num, MOST) } : one))
      .filter((one) => one.num > 0);
  }

  setNotice(isOn: boolean) {
    this.msgNotiState = isOn;
  }

  setTemplate(template: SmsTemplate) {
    this.templateModel = template;
  }

  /** Today means at once. */
  setDate(date: string) {
    this.dateStr = date > DateUtl.dateStr() ? date : '';
  }

  async loadSms() {
    await Promise.all([
      this.checkSmsSetting(),
      this.getSmsTenantTemplateList(),
      this.getSmsBalance(),
    ]);
  }

  async checkSmsSetting() {
    const { data } = await CustomerApiSvc.checkSmsSetting();
    runInAction(() => {
      this.smsSign = data?.smsSign ?? '';
    });
  }

  private async getSmsTenantTemplateList() {
    const { data } = await CustomerApiSvc.getSmsTenantTemplateList({ catId: 110 });
    runInAction(() => {
      this.templateModel ??= data.rows?.[0];
    });
  }

  async getSmsBalance() {
    const { data } = await CustomerApiSvc.getSmsBalance();
    runInAction(() => {
      this.availableBal = data.availableBal ?? 0;
    });
  }

  /** Whom the crowd's page looks for meanwhile is who gets them. */
  async findReceivers() {
    const { crowd, couponsNeedVip } = this;
    const isSearched = Object.keys(crowd.conditions).length > 0;
    const found = isSearched || couponsNeedVip ? await crowd.everybody() : [];
    const receivers = couponsNeedVip ? found.filter(hasCard) : found;
    const isWhole = !isSearched && receivers.length === found.length;
    while (isWhole && isListReadSkipped(await crowd.reload()));
    runInAction(() => {
      this.receivers = isWhole ? undefined : receivers;
    });
  }

  /** The last question names those who are in the crowd now, and what can be paid now. */
  async countAgain() {
    if (this.msgNotiState) await this.getSmsBalance();
    await this.findReceivers();
  }

  /** What has to be chosen before anything can be sent. */
  get fault() {
    if (!this.choice.length) return t('pleaseSelCoupons');
    if (!this.msgNotiState) return undefined;
    if (!this.templateModel) return t('pleaseSelSmsTemplate');
    return this.smsSign ? undefined : t('pleaseSetSmsSign');
  }

  private get message() {
    if (!this.msgNotiState) return {};
    return { templateId: this.templateModel?.id, ...(this.dateStr && { planDate: this.dateStr }) };
  }

  /** Servers know a crowd, not how its list was narrowed, so those who are left of it get theirs by name. */
  private give(hashKey: string, consent?: string) {
    const { crowd, receivers } = this;
    const rows = this.choice.map(({ coupons, num }) => ({ couponId: coupons.id, num }));
    const custIds = receivers?.map(({ id }) => id);
    if (custIds && !this.msgNotiState) {
      const jsonParam = custIds.flatMap((custId) => rows.map((row) => ({ custId, ...row })));
      return CouponApi.grantCoupons({ jsonParam, hashKey, consent });
    }
    const form = {
      rows,
      customerTypeCode: crowd.customerType,
      ruleId: crowd.customerItem.id ?? '',
      ...this.message,
      hashKey,
      ...(consent && { consent }),
    };
    return custIds
      ? CustomerApiSvc.sendCouponsToSome({ jsonParam: { ...form, ids: custIds.join() } })
      : CustomerApiSvc.sendCouponsFromCustOperation({ jsonParam: form });
  }

  /** Reaches exactly whom the crowd's list shows, as they were counted last, and gives how many got theirs. */
  async sendCouponsFromCustOperation(consent?: string): Promise<number> {
    const { customerType, customerItem } = this.crowd;
    try {
      // Whoever lost the answer, and comes back another way to try again, gives nobody the same twice.
      const { data } = await saveStep(
        `crowd ${customerType} ${customerItem.id ?? ''}`,
        `coupons of ${DateUtl.dateStr()}`,
        (hashKey) => this.give(hashKey, consent),
        tellCouponsChanged,
      );
      runInAction(() => {
        this.isSent = true;
      });
      return data?.val ?? this.count;
    } catch (error) {
      const { errorCode, extErrorInfo } = error as KZError;
      if (errorCode !== ALREADY_SAVED) throw error;
      // An earlier choice has arrived, which is no reason to give this one too.
      throw new Error(t('crowdServedBefore', { count: extErrorInfo?.data?.val }));
    }
  }
}
