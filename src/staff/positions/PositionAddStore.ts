import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { stopping } from '../../bill/refund/withConsent';
import { Features, type FunctionNode } from '../../core/rights/Features';
import { type General, Generals, generalDefaults } from '../../core/rights/Generals';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { FunctionTicks } from './FunctionTicks';
import type { PositionManageStore } from './PositionManageStore';
import { RoleParamsEditStore } from './RoleParamsEditStore';
import { type Position, type PositionDetail, roleApi } from './roleApi';

const GENERAL_NAMES: Record<General, TextKey> = {
  [Generals.purprice]: 'viewPurchasePrice',
  [Generals.provider]: 'viewProvider',
  [Generals.customerBalance]: 'viewCusBalance',
  [Generals.providerBalance]: 'viewProviderBalance',
  [Generals.shopAccountBalance]: 'viewAccountBalance',
  [Generals.custProfit]: 'viewCustomerProfit',
  [Generals.brand]: 'viewBrand',
};

interface GeneralItem {
  key: General;
  name: TextKey;
  value: boolean;
}

const standardGenerals = (): GeneralItem[] =>
  Object.values(Generals).map((key) => ({
    key,
    name: GENERAL_NAMES[key],
    value: generalDefaults[key],
  }));

const offered = (nodes: FunctionNode[]): FunctionNode[] =>
  nodes.flatMap((node) => {
    if (!node.items) return stores.commonStore.hasPermission(node.code) ? node : [];
    const items = offered(node.items);
    return items.length ? { ...node, items } : [];
  });

interface PositionForm {
  id?: number;
  ver?: number;
  name: string;
  flag?: number;
  sysFlag?: number;
  funcs?: { id: string }[];
  cols?: { colAlias: string; mode: string }[];
}

/** A position while it is edited: its name and state, and for who may decide about them its rights. */
export class PositionAddStore {
  positionId?: number;
  name: string;
  flag: number;
  /** The headings of the functions, with all that stands under them. */
  funcList: FunctionNode[] = [];
  /** The heading whose functions are shown. */
  index = 0;
  generalPermissionItems = standardGenerals();
  /** Unset until everything that a save replaces has been loaded. */
  loading?: 'done' | 'failed' = undefined;
  readonly ticks = new FunctionTicks();
  readonly params = new RoleParamsEditStore();

  private initialGeneralPermissionSnapshot: string;
  /** The rights as they were loaded; the name may be typed meanwhile. */
  private saved: string;
  private savedName: string;
  private ver?: number;
  private readonly record = new SharedRecord<PositionForm, number>({
    send: (form, hashKey) =>
      this.positionManageStore.savePositionPromise({ jsonParam: { ...form, hashKey } }),
    readAnew: () => this.readAnew(),
    textOf: fieldTexts(
      { name: 'positionName' },
      { flag: 'isInUse', funcs: 'positionPre', mode: 'generalPer' },
    ),
  });

  constructor(
    readonly positionManageStore: PositionManageStore,
    readonly position?: Position,
  ) {
    this.positionId = position?.id;
    this.name = position?.name ?? '';
    this.flag = position?.flag ?? 1;
    makeAutoObservable<PositionAddStore, 'record'>(
      this,
      {
        positionManageStore: false,
        position: false,
        record: false,
        funcList: observableRef,
        generalPermissionSnapshot: false,
      },
      { autoBind: true },
    );
    this.initialGeneralPermissionSnapshot = this.generalPermissionSnapshot();
    this.saved = this.content;
    this.savedName = this.name;
    this.ver = position?.ver;
    if (position) this.record.opened(this.form);
  }

  get hasRights() {
    return stores.commonStore.hasPermission(Features.position.permission);
  }

  /** Without its rights at hand, a save would take them all from the position. */
  get canSave() {
    return !this.hasRights || this.loading === 'done';
  }

  /** The functions that the user has himself. Others stay with the position as they are. */
  get offeredFunctions(): FunctionNode[] {
    return offered(this.funcList);
  }

  get offeredFigures() {
    return this.generalPermissionItems.filter(({ key }) =>
      stores.commonStore.hasGeneralPermission(key),
    );
  }

  get secondData(): FunctionNode[] {
    return this.offeredFunctions[this.index]?.items ?? [];
  }

  /** Whether the user has all rights of the position: only then does he decide about it as a whole. */
  get isWithinOwn() {
    return this.position?.mayGive !== false;
  }

  /** A holder would lose with it what it forbids him. */
  get maySwitchUse() {
    const own = (stores.userStore.user?.roleIds ?? '').split(',');
    const isOwn = own.includes(String(this.positionId));
    return stores.userStore.isBoss() || (this.isWithinOwn && !isOwn);
  }

  get finallyList() {
    return this.ticks.within(this.funcList).map((id) => ({ id }));
  }

  get hasChanges() {
    return this.name !== this.savedName || this.content !== this.saved || this.params.hasChanges;
  }

  private get content() {
    return JSON.stringify([this.finallyList, this.generalPermissionSnapshot()]);
  }

  generalPermissionSnapshot() {
    return this.generalPermissionItems.map(({ value }) => Number(value)).join('');
  }

  hasGeneralPermissionChanged() {
    return this.generalPermissionSnapshot() !== this.initialGeneralPermissionSnapshot;
  }

  setName(name: string) {
    this.name = name;
  }

  changeChild(index: number) {
    this.index = index;
  }

  setGeneral(key: General, value: boolean) {
    this.generalPermissionItems = this.generalPermissionItems.map((item) =>
      item.key === key ? { ...item, value } : item,
    );
  }

  async load() {
    if (!this.hasRights) return;
    this.loading = undefined;
    try {
      const { positionId } = this;
      const [{ data: functions }, detail] = await Promise.all([
        roleApi.getFunctionList(),
        positionId ? this.getPositionDetail(positionId) : undefined,
        positionId && this.params.loadRoleParams(positionId),
      ]);
      runInAction(() => {
        this.funcList = functions?.options ?? [];
        if (detail) this.takeOver(detail);
        this.saved = this.content;
        this.loading = 'done';
      });
    } catch (error) {
      runInAction(() => {
        this.loading = 'failed';
      });
      throw error;
    }
  }

  /** The list may be behind; a name that is just being typed stays. */
  private takeOver(detail: PositionDetail) {
    const { name, flag } = detail;
    this.takeRights(detail);
    this.flag = flag;
    if (this.name === this.savedName) this.name = name;
    this.savedName = name;
    this.record.opened({ ...this.form, name });
  }

  /** Gives a preset position its first rights back, and takes all functions from another. */
  async resetFunctions() {
    await roleApi.resetFunctions({ id: this.positionId });
    await this.load();
  }

  /** In or out of use at once; when that fails, the switch goes back. */
  async switchUse(isInUse: boolean) {
    const { flag } = this;
    this.flag = Number(isInUse);
    try {
      const change = isInUse ? roleApi.enable : stopping(roleApi.disable);
      await change({ id: this.positionId });
    } catch (error) {
      runInAction(() => {
        this.flag = flag;
      });
      throw error;
    }
    this.positionManageStore.getPositionList().catch(() => undefined);
  }

  /** After a failure the next try goes on where this one ended. */
  async updateOrCreatePosition() {
    const id = await this.record.save(this.form);
    runInAction(() => {
      this.positionId = id;
    });
    await this.params.updateRoleParams(id);
    runInAction(() => {
      this.savedName = this.name;
      this.saved = this.content;
      this.initialGeneralPermissionSnapshot = this.generalPermissionSnapshot();
    });
    const ownRoles = (stores.userStore.user?.roleCodes ?? '').split(',');
    if (this.position && ownRoles.includes(this.position.code)) await stores.syncRequireData();
    this.positionManageStore.getPositionList().catch(() => undefined);
  }

  private get form(): PositionForm {
    const { name, flag, position, positionId: id, ver } = this;
    const state = position ? { flag } : { showFlag: 1 };
    const own = { name: name.trim(), ...state, ...(id && { id, ver }) };
    if (!this.hasRights) return own;
    const cols = this.generalPermissionItems.map(({ key, value }) => ({
      colAlias: key,
      mode: value ? '1' : '0',
    }));
    return { ...own, sysFlag: position?.sysFlag, funcs: this.finallyList, cols };
  }

  private async getPositionDetail(id: number) {
    const { data } = await roleApi.getPositionFunctionDetail({ id, wrapper: true });
    return data;
  }

  private async readAnew() {
    const detail = await this.getPositionDetail(Number(this.positionId));
    const now = new PositionAddStore(this.positionManageStore, detail);
    now.funcList = this.funcList;
    now.takeRights(detail);
    return now.form;
  }

  private takeRights({ ver, funcs = [], cols = [] }: PositionDetail) {
    this.ver = ver;
    this.ticks.replace(funcs.map(({ id }) => String(id)));
    const modes = new Map(cols.map(({ colAlias, mode }) => [colAlias, Number(mode) === 1]));
    this.generalPermissionItems = standardGenerals().map((item) => ({
      ...item,
      value: modes.get(item.key) ?? item.value,
    }));
    this.initialGeneralPermissionSnapshot = this.generalPermissionSnapshot();
  }
}
