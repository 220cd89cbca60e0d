import { makeAutoObservable, runInAction } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { type NoticedStaff, PayNoticeSvc } from './PayNoticeSvc';

interface NoticeForm {
  notifyFlag: number;
  payFlowQry: number;
  payFlowQryPreMinutes: number;
  staffIds: string;
}

interface ShopSection {
  header: { shopId: number; shopName: string };
  data: NoticedStaff[];
}

/** Who hears of payments with the shop's printed code, and may look them up. */
export class StaticCodePayConfigStore {
  isLoaded = false;
  notifyFlag = false;
  payFlowQry = false;
  payFlowQryPreMinutes = 10;
  /** The shops whose staff are listed. */
  openShop = new Set<number>();
  /** By their id as text. */
  selectedStaffs = new Map<string, number>();
  shopSections: ShopSection[] = [];
  private readonly setting = new SharedSetting<NoticeForm>({
    async readAnew() {
      const now = new StaticCodePayConfigStore();
      await now.load();
      return now.form;
    },
    send: (jsonParam) => PayNoticeSvc.save({ jsonParam }),
    textOf: fieldTexts(
      { payFlowQryPreMinutes: 'queriedTime' },
      {
        notifyFlag: 'tellOfCodePayments',
        payFlowQry: 'payment_code_transaction_time_query',
        staffIds: 'whoSeesPayFlow',
      },
    ),
  });

  constructor() {
    makeAutoObservable<this, 'setting'>(this, { setting: false }, { autoBind: true });
  }

  get sections() {
    return this.shopSections.map((section) => ({
      ...section,
      data: this.openShop.has(section.header.shopId) ? section.data : [],
    }));
  }

  /** Everybody once, in however many shops he is listed. */
  private get everybody() {
    return new Map(
      this.shopSections.flatMap(({ data }) => data.map(({ id }) => [String(id), id] as const)),
    );
  }

  get isSelectedAll() {
    const { selectedStaffs, everybody } = this;
    return selectedStaffs.size > 0 && [...everybody.keys()].every((id) => selectedStaffs.has(id));
  }

  isShopSelected({ data }: ShopSection) {
    return data.length > 0 && data.every(({ id }) => this.selectedStaffs.has(String(id)));
  }

  private get form(): NoticeForm {
    return {
      notifyFlag: Number(this.notifyFlag),
      payFlowQry: Number(this.payFlowQry),
      payFlowQryPreMinutes: this.payFlowQryPreMinutes,
      staffIds: [...this.selectedStaffs.values()].sort((a, b) => a - b).join(),
    };
  }

  get hasChanges() {
    return this.setting.isChanged(this.form);
  }

  load() {
    return this.loadConfig();
  }

  async loadConfig() {
    const config = await PayNoticeSvc.load();
    const shops = config.shopStaffsList ?? [];
    runInAction(() => {
      this.notifyFlag = config.notifyFlag === 1;
      this.payFlowQry = config.payFlowQry === 1;
      this.payFlowQryPreMinutes = config.payFlowQryPreMinutes || 10;
      this.shopSections = shops.map(({ shopId, shopName, staffs }) => ({
        header: { shopId, shopName },
        data: staffs ?? [],
      }));
      const chosen = this.shopSections.flatMap(({ data }) =>
        data.filter(({ notifyFlag }) => notifyFlag === 1),
      );
      this.selectedStaffs = new Map(chosen.map(({ id }) => [String(id), id]));
      this.setting.opened(this.form);
      this.isLoaded = true;
    });
  }

  async submit() {
    const reply = await this.setting.save(this.form);
    EventBus.emit(EventTypes.FUNC_SETTING_STATIC_CODE_PAY);
    return reply;
  }

  setNotifyFlag(isOn: boolean) {
    this.notifyFlag = isOn;
  }

  setPayFlowQry(isOn: boolean) {
    this.payFlowQry = isOn;
  }

  setMinutes(minutes: number) {
    this.payFlowQryPreMinutes = minutes;
  }

  toggleShopOpen(shopId: number) {
    if (!this.openShop.delete(shopId)) this.openShop.add(shopId);
  }

  /** One person, else all of a shop, else everybody. */
  toggle(shopId?: number, staffId?: number) {
    const selected = new Map(this.selectedStaffs);
    const change = (ids: Iterable<number>, isChosen: boolean) => {
      for (const id of ids) {
        if (isChosen) selected.set(String(id), id);
        else selected.delete(String(id));
      }
    };
    const section = this.shopSections.find(({ header }) => header.shopId === shopId);
    if (typeof staffId === 'number') change([staffId], !selected.has(String(staffId)));
    else if (section)
      change(
        section.data.map(({ id }) => id),
        !this.isShopSelected(section),
      );
    else if (this.isSelectedAll) selected.clear();
    else change(this.everybody.values(), true);
    this.selectedStaffs = selected;
  }
}
