import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { loadRoleParams } from '../../core/parameters/parameterLoaders';
import { ParameterOwner, standardValue } from '../../core/parameters/parameters';
import {
  FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE,
  RoleParamKeys,
} from '../../core/parameters/RoleParamKeys';
import { roleFreedoms } from '../../core/rights/roleFreedoms';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';

/** How far back the holders may look; no restriction is an empty value. */
export const SEARCH_DAYS: readonly { key: string; text: TextKey }[] = [
  { key: '', text: 'No restrictions' },
  { key: '1', text: 'Only query today data' },
  { key: '2', text: 'Only query the last 2 days' },
  { key: '7', text: 'Only query the last 7 days' },
  { key: '30', text: 'Only query the last 30 days' },
];

const CODES = Object.keys(roleFreedoms);

/** The parameters of one position while they are edited. */
export class RoleParamsEditStore {
  readonly roleParams = observable.map<string, string>();
  private saved = new Map<string, string>();

  constructor() {
    makeAutoObservable<RoleParamsEditStore, 'saved'>(
      this,
      { saved: observableRef },
      { autoBind: true },
    );
    this.take({});
  }

  get searchProdateHis() {
    return this.roleParams.get(RoleParamKeys.search_prodate_his);
  }

  get searchProdateHisName(): TextKey {
    const known = SEARCH_DAYS.find(({ key }) => key === this.searchProdateHis);
    return (known ?? SEARCH_DAYS[0]).text;
  }

  get hasChanges() {
    return this.changed.length > 0;
  }

  /** What nobody has touched isn't sent: saved as it is shown, it would stop following the standard. */
  private get changed() {
    return [...this.roleParams].filter(([code, val]) => this.saved.get(code) !== val);
  }

  /** Whoever is limited himself decides nothing about that limit. */
  isOffered(code: string) {
    const { roleParams, roleForbidModifyFavorMoney: isForbidden } = stores.commonStore;
    const own: Record<string, string | undefined> = {
      ...roleParams,
      [FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE]: isForbidden ? '1' : '0',
    };
    return stores.userStore.isBoss() || roleFreedoms[code](own[code] ?? '') === 1;
  }

  isOn(code: string) {
    return this.roleParams.get(code) === '1';
  }

  set(code: string, value: boolean | string) {
    this.roleParams.set(code, typeof value === 'string' ? value : String(Number(value)));
  }

  async loadRoleParams(ownerId: number, unitId?: number) {
    const codes = CODES.join();
    const { data } = await ParameterSvc.ofRole({ ownerId, codes, ...(unitId && { unitId }) });
    runInAction(() => this.take(data ?? {}));
  }

  async updateRoleParams(ownerId: number) {
    const { changed } = this;
    if (!changed.length) return;
    const data = changed.map(([code, val]) => ({ code, val, ownerId, domainKind: 'role' }));
    await ParameterSvc.save({ jsonParam: { ownerKind: ParameterOwner.role, data } });
    runInAction(() => {
      this.saved = new Map(this.roleParams);
    });
    loadInBackground(loadRoleParams);
  }

  private take(values: Record<string, string | undefined>) {
    for (const code of CODES) {
      this.roleParams.set(code, values[code] ?? standardValue('role', code) ?? '');
    }
    this.saved = new Map(this.roleParams);
  }
}
