import { makeAutoObservable, observableShallow, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ServerResponse } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import { mallApi } from './mallApi';

export interface MallOperator {
  id: number;
  staffId: number;
  name?: string;
  mobile?: string;
}

export interface MallStaff {
  id: number;
  name: string;
  mobile?: string;
  /** 1 for who may log in. */
  authFlag: number;
  flag: number;
  checked: boolean;
}

type Done<Row> = (rows: Map<number, Row> | null) => void;

const ALL_ROWS = { jsonParam: { wrapper: true }, pageSize: 0 };

/** Who of the staff serves the online mall. */
export class OperatorStore {
  listMap = new Map<number, MallOperator>();
  listMapStaff = new Map<number, MallStaff>();
  /** The ticked people, separated by commas. */
  ids = '';
  /** The row that was ticked or unticked last. */
  index = -1;
  refreshing = false;
  isLoading = false;
  /** Why the last list couldn't be read: that is no "nobody". */
  failure: unknown = undefined;
  private readonly saveKey = new SaveKey('mall operators');
  private wasAsked = { operators: false, staff: false };

  constructor() {
    makeAutoObservable<OperatorStore, 'saveKey' | 'wasAsked'>(this, {
      listMap: observableShallow,
      saveKey: false,
      wasAsked: false,
      validOperatorList: false,
      validStaffList: false,
    });
  }

  /** Loads itself once; after that only on request, since there may be none. */
  get validOperatorList() {
    if (!this.wasAsked.operators) Promise.resolve().then(() => this.loadAllOperator());
    return [...this.listMap.values()];
  }

  get validStaffList() {
    if (!this.wasAsked.staff) Promise.resolve().then(() => this.loadAllStaff());
    return [...this.listMapStaff.values()];
  }

  private async load<Row>(
    request: Promise<ServerResponse<Rows<Row>>>,
    done: Done<Row> | undefined,
    takeOver: (rows: Row[]) => Map<number, Row>,
  ) {
    this.setLoading(true);
    this.failure = undefined;
    try {
      const { data } = await request;
      const rows = runInAction(() => takeOver(data.rows ?? []));
      done?.(rows);
    } catch (error) {
      runInAction(() => {
        this.failure = error;
      });
      done?.(null);
      throw error;
    } finally {
      this.setLoading(false);
    }
  }

  private setLoading(isLoading: boolean) {
    this.refreshing = isLoading;
    this.isLoading = isLoading;
  }

  loadAllOperator(done?: Done<MallOperator>) {
    return this.readOperators(done).catch(showError);
  }

  private readOperators(done?: Done<MallOperator>) {
    this.wasAsked.operators = true;
    const { shopId } = stores.commonStore;
    return this.load<MallOperator>(
      mallApi.loadMallOperator({ ...ALL_ROWS, shopId }),
      done,
      (rows) => {
        this.listMap = new Map(rows.map((row) => [row.id, row]));
        return this.listMap;
      },
    );
  }

  /** Those who may log in, work here and don't serve the mall yet. */
  loadAllStaff(done?: Done<MallStaff>) {
    this.wasAsked.staff = true;
    return this.load<MallStaff>(mallApi.loadAllStaff(ALL_ROWS), done, (rows) => {
      const operators = new Set([...this.listMap.values()].map(({ staffId }) => String(staffId)));
      const free = rows.filter(
        ({ id, authFlag, flag }) => authFlag && flag === 1 && !operators.has(String(id)),
      );
      this.ids = '';
      this.listMapStaff = new Map(free.map((row) => [row.id, { ...row, checked: false }]));
      return this.listMapStaff;
    }).catch(showError);
  }

  setItemCheckStatus({ index, item }: { index: number; item: MallStaff }) {
    this.index = index;
    const others = this.ids.split(',').filter((id) => id && id !== String(item.id));
    this.ids = (item.checked ? others : [...others, item.id]).join();
    item.checked = !item.checked;
  }

  async saveStaff(done?: (result: null) => void) {
    const { ids } = this;
    const save = () => this.saveKey.saveForm({ ids }, mallApi.addStaff);
    if (!(await this.change(save, done))) return;
    runInAction(() => {
      this.ids = '';
    });
    await loadInBackground(() => this.readOperators());
    Toast.success(t('saveSuccess'));
  }

  async deleteStaff(id: number, done?: (result: null) => void) {
    if (!(await this.change(() => mallApi.removeStaff({ id }), done))) return;
    await loadInBackground(() => this.readOperators());
    Toast.success(t('deleteSuccess'));
  }

  private async change(work: () => Promise<unknown>, done?: (result: null) => void) {
    try {
      await withLoading(work);
      done?.(null);
      return true;
    } catch (error) {
      done?.(null);
      showError(error);
      return false;
    }
  }
}
