import { makeAutoObservable, runInAction } from 'mobx';
import { reloadParameters } from '../../core/parameters/parameterLoaders';
import { saveParameter } from '../../core/parameters/saveParameter';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type ClearingOption, type ClearingRequirement, ruleSetApi } from '../ruleSetApi';
import { vipCardMark } from './vipCardMark';

const OPTION_PAGE = 2;

/** What of the unit's data is cleared, and the member card that has to be off meanwhile. */
export class ClearDataStore {
  /** The member card is on; unknown until it is loaded. */
  openVip?: boolean;
  /** This page has switched it off, and not yet on again. */
  hasClosed = false;
  perConfirm = 1;
  carryOptions: ClearingOption[] = [];
  isClearing = false;
  isCleared = false;
  private readonly saveKey = new SaveKey(
    () => `clearing of ${this.chosen.map(({ code }) => code)}`,
  );

  constructor() {
    makeAutoObservable<this, 'saveKey'>(this, { saveKey: false }, { autoBind: true });
  }

  get isChoosing() {
    return this.perConfirm === OPTION_PAGE;
  }

  /** Leaving now would leave something half done. */
  get isPending() {
    return !this.isCleared && (this.hasClosed || this.isClearing);
  }

  async loadVipParams() {
    await reloadParameters(['enable_vip_card']);
    runInAction(() => {
      this.openVip = stores.commonStore.businessParams.enable_vip_card === '1';
    });
  }

  async changeVipCard(flag: 0 | 1) {
    if (!flag) {
      // Whatever becomes of the answer, it may be off from now on.
      await vipCardMark.set();
      this.setClosed(true);
    }
    try {
      await saveParameter('enable_vip_card', flag);
    } catch (error) {
      if (!flag) await this.loadVipParams().then(this.forgetClosing, () => undefined);
      throw error;
    }
    if (flag) {
      this.setClosed(false);
      await vipCardMark.remove();
    }
  }

  /** The server refused, and the card is still on. */
  private forgetClosing() {
    if (!this.openVip) return;
    this.setClosed(false);
    vipCardMark.remove();
  }

  private setClosed(hasClosed: boolean) {
    this.hasClosed = hasClosed;
  }

  async loadOptions() {
    const { data } = await ruleSetApi.clearDataCarryOptions();
    runInAction(() => {
      this.carryOptions = data.rows ?? [];
      this.perConfirm = OPTION_PAGE;
    });
  }

  /** Something else that is cleared can't go without it. */
  isForced({ code, mustCheck, subOpts = [] }: ClearingOption) {
    const requires = ({ selected, requireds = [] }: ClearingRequirement) =>
      selected && requireds.includes(code);
    return Boolean(mustCheck) || subOpts.some(requires) || this.carryOptions.some(requires);
  }

  /** What is required comes along, with what that requires in turn. */
  toggle(option: ClearingOption) {
    option.selected = !option.selected;
    if (option.selected) this.selectRequired(option);
  }

  private selectRequired({ requireds = [] }: ClearingRequirement) {
    for (const other of this.carryOptions) {
      if (other.selected || !requireds.includes(other.code)) continue;
      other.selected = true;
      this.selectRequired(other);
    }
  }

  get chosen() {
    return this.carryOptions.filter((option) => option.selected || this.isForced(option));
  }

  /** After a lost answer the same clearing is asked for again, and the server says that it is done. */
  async clear(verifyCode: string) {
    const codes = this.chosen.map(({ code }) => code);
    this.isClearing = true;
    try {
      await this.saveKey.save((hashKey) =>
        ruleSetApi.clearData({ jsonParam: { codes, verifyCode, hashKey } }),
      );
      await vipCardMark.remove();
      runInAction(() => {
        this.isCleared = true;
      });
    } finally {
      runInAction(() => {
        this.isClearing = false;
      });
    }
  }
}
