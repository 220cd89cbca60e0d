import { makeAutoObservable, runInAction } from 'mobx';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { fileAddress } from '../../net/fileAddress';
import { smsApi } from './smsApi';

const PACKAGES = [
  { money: 50, count: 500, id: 931 },
  { money: 100, count: 1000, id: 936 },
  { money: 200, count: 2000, id: 941 },
  { money: 500, count: 5000, id: 946 },
];

/** What is left of the unit's text messages, and how it buys more. */
export class SmsRechargeStore {
  smsBalance = 0;
  rechargeItem = PACKAGES[0];
  isLoaded = false;
  private readonly saveKey = new SaveKey();

  constructor() {
    makeAutoObservable<this, 'saveKey'>(this, { saveKey: false });
  }

  get rechargeOptions() {
    return PACKAGES.map(({ id, money, count }) => ({
      id,
      title: t('smsPackage', { money, count }),
    }));
  }

  get currentSmsCount() {
    return t('smsCount', { count: this.smsBalance });
  }

  choose(id: number) {
    this.rechargeItem = PACKAGES.find((item) => item.id === id) ?? this.rechargeItem;
  }

  load() {
    return this.loadSmsBalance();
  }

  async loadSmsBalance() {
    const reply = await smsApi.fetchSmsBalance();
    runInAction(() => {
      this.smsBalance = reply.data?.val ?? 0;
      this.isLoaded = true;
    });
    return reply;
  }

  /** Gives the page on which the package is paid. */
  onRecharge() {
    const jsonParam = { productId: this.rechargeItem.id };
    return this.saveKey.save((hashKey) =>
      smsApi.recharge({ jsonParam: { ...jsonParam, hashKey } }),
    );
  }

  async loadRecordUrl() {
    const { data } = await smsApi.rechargeRecord();
    return fileAddress(data);
  }
}
