import { makeAutoObservable, runInAction } from 'mobx';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { type Position, roleApi } from '../../staff/positions/roleApi';
import { ParameterStore } from '../ParameterStore';

const CODE = 'seller_daily_report';

interface ReportForm {
  flag: number;
  roleIds: number[];
}

/** Who gets a summary of what he sold at the end of the day. */
export class SellerReportStore {
  isLoaded = false;
  isOn = false;
  positions: Position[] = [];
  roleIds: number[] = [];
  private readonly parameters = new ParameterStore([CODE]);
  private readonly setting = new SharedSetting<ReportForm>({
    readAnew: () => this.read(),
    send: (form) => this.parameters.save({ [CODE]: form }),
    textOf: fieldTexts({}, { flag: 'sendSellerReport', roleIds: 'receivingPositions' }),
  });

  constructor() {
    makeAutoObservable<this, 'setting'>(this, { setting: false }, { autoBind: true });
  }

  private async read(): Promise<ReportForm> {
    await this.parameters.load();
    const { flag, roleIds = [] } = JSON.parse(this.parameters.value(CODE) || '{}');
    const known = this.positions.map(({ id }) => id);
    return {
      flag: flag === 1 ? 1 : 0,
      roleIds: roleIds.filter((id: number) => known.includes(id)).toSorted(),
    };
  }

  async load() {
    const { data } = await roleApi.loadPositions({ pageSize: 1000 });
    runInAction(() => {
      this.positions = data.rows ?? [];
    });
    const form = await this.read();
    runInAction(() => {
      // A stopped one that was chosen gets the report again with its next start.
      this.positions = this.positions.filter(
        ({ id, flag }) => flag === 1 || form.roleIds.includes(id),
      );
      this.isOn = form.flag === 1;
      this.roleIds = form.roleIds;
      this.setting.opened(form);
      this.isLoaded = true;
    });
  }

  private get form(): ReportForm {
    return { flag: Number(this.isOn), roleIds: this.roleIds.toSorted() };
  }

  get hasChanges() {
    return this.setting.isChanged(this.form);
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

  save() {
    return this.setting.save(this.form);
  }
}
