import { makeAutoObservable, runInAction } from 'mobx';
import { reloadParameters } from '../../core/parameters/parameterLoaders';
import { saveParameter } from '../../core/parameters/saveParameter';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type ClearingOption, type ClearingRequirement, ruleSetApi } from '../ruleSetApi';
import { vipCardMark } from './vipCardMark';

/** What of the unit's data is cleared, and the member card that has to be off meanwhile. */
export class ClearDataStore {
  /** Unknown until it is loaded. */
  isCardOn?: boolean;
  /** This page has switched the member card off, and not yet on again. */
  hasClosedCard = false;
  /** The warnings are read, and the options are there to choose from. */
  isChoosing = false;
  carryOptions: ClearingOption[] = [];
  isClearing = false;
  isCleared = false;
  private readonly saveKey = new SaveKey(
    () => `clearing of ${this.chosen.map(({ code }) => code)}`,
  );

  constructor() {
    makeAutoObservable<this, 'saveKey'>(this, { saveKey: false }, { autoBind: true });
  }

  /** Leaving now would leave something half done. */
  get isPending() {
    return !this.isCleared && (this.hasClosedCard || this.isClearing);
  }

  async loadCardState() {
    await reloadParameters(['enable_vip_card']);
    runInAction(() => {
      this.isCardOn = stores.commonStore.businessParams.enable_vip_card === '1';
    });
  }

  async switchCard(flag: 0 | 1) {
    if (!flag) {
      // Whatever becomes of the answer, it may be off from now on.
      await vipCardMark.set();
      this.setClosed(true);
    }
    try {
      await saveParameter('enable_vip_card', flag);
    } catch (error) {
      if (!flag) await this.loadCardState().then(this.keepCardOn, () => undefined);
      throw error;
    }
    if (flag) {
      this.setClosed(false);
      await vipCardMark.remove();
    }
  }

  /** The server refused, and the card is still on. */
  private keepCardOn() {
    if (!this.isCardOn) return;
    this.setClosed(false);
    vipCardMark.remove();
  }

  private setClosed(hasClosed: boolean) {
    this.hasClosedCard = hasClosed;
  }

  async loadOptions() {
    const { data } = await ruleSetApi.clearDataCarryOptions();
    runInAction(() => {
      this.carryOptions = data.rows ?? [];
      this.isChoosing = true;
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
