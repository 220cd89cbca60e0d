import { makeAutoObservable, runInAction } from 'mobx';
import { SaveKey } from '../../core/SaveKey';
import { smsApi } from './smsApi';

interface Package {
  title: string;
  id: number;
}

const PACKAGES: Package[] = [
  { title: '50元(500条)', id: 931 },
  { title: '100元(1000条)', id: 936 },
  { title: '200元(2000条)', id: 941 },
  { title: '500元(5000条)', id: 946 },
];

/** What is left of the unit's text messages, and how it buys more. */
export class SmsRechargeStore {
  smsBalance = 0;
  rechargeItem = PACKAGES[0];
  isLoaded = false;
  private readonly saveKey = new SaveKey();

  constructor() {
    makeAutoObservable<this, 'saveKey'>(this, { saveKey: false, rechargaeOptions: false });
  }

  get rechargaeOptions() {
    return PACKAGES;
  }

  get currentSmsCount() {
    return `${this.smsBalance} 条`;
  }

  choose(item: Package) {
    this.rechargeItem = item;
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
      smsApi.recharage({ jsonParam: { ...jsonParam, hashKey } }),
    );
  }

  async loadRecordUrl() {
    const { data } = await smsApi.recharageRecord();
    return data.val;
  }
}
