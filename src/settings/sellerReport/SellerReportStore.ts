import { makeAutoObservable, runInAction } from 'mobx';
import { reloadParameters } from '../../core/parameterLoaders';
import { saveParameter } from '../../core/saveParameter';
import { stores } from '../../core/stores';
import { type Position, roleApi } from '../../staff/positions/roleApi';

/** Who gets a summary of what he sold at the end of the day. */
export class SellerReportStore {
  isLoaded = false;
  isOn = false;
  positions: Position[] = [];
  roleIds: number[] = [];
  private stored = '';

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async load() {
    const [{ data }] = await Promise.all([
      roleApi.loadPositions({ pageSize: 1000 }),
      reloadParameters(['seller_daily_report']),
    ]);
    const setting = JSON.parse(stores.commonStore.businessParams.seller_daily_report || '{}');
    runInAction(() => {
      this.positions = (data.rows ?? []).filter(({ flag }) => flag === 1);
      const known = this.positions.map(({ id }) => id);
      this.isOn = setting.flag === 1;
      this.roleIds = (setting.roleIds ?? []).filter((id: number) => known.includes(id));
      this.stored = this.text;
      this.isLoaded = true;
    });
  }

  private get text() {
    return JSON.stringify({ flag: Number(this.isOn), roleIds: this.roleIds.toSorted() });
  }

  get hasChanges() {
    return this.isLoaded && this.text !== this.stored;
  }

  get isAllChosen() {
    return this.positions.length > 0 && this.roleIds.length === this.positions.length;
  }

  setOn(isOn: boolean) {
    this.isOn = isOn;
  }

  toggle(id: number) {
    this.roleIds = this.roleIds.includes(id)
      ? this.roleIds.filter((other) => other !== id)
      : [...this.roleIds, id];
  }

  toggleAll() {
    this.roleIds = this.isAllChosen ? [] : this.positions.map(({ id }) => id);
  }

  async save() {
    const { text } = this;
    await saveParameter('seller_daily_report', text);
    runInAction(() => {
      this.stored = text;
    });
  }
}
