/*
 * Keeps the period after which points expire and the switch for automatic expiry, and starts runs
 * by hand. loadSettings reads the stored text, and saves and runs wait for a successful load,
 * apart from repairing a too long period or retrying a failed save. Loading, saving and submitting
 * shut one another out through busy, and saves and runs also wait for the parent's settings. Both
 * go through ScoreCleanupSvc, which gets the checks to repeat, because shop, permission or
 * selection may change while a request is under way.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { type CleanupConfig, ScoreCleanupConflict, ScoreCleanupSvc } from './ScoreCleanupSvc';
import type { ScoreStore } from './ScoreStore';
import { hasScoreEditPermission } from './scorePermission';
import { scoreRuleApi } from './scoreRuleApi';

export const MOST_MONTHS = 60;
const STANDARD_MONTHS = 6;
const ALL_SHOPS = '-1';

interface Expiry {
  months: number;
  flag: number;
}

interface SaveOptions {
  /** The save only switches automatic expiry off. */
  onlyDisableAuto?: boolean;
  /** The user agreed to switch the yearly clearing off. */
  confirmedClear?: boolean;
}

/** What a manual run was confirmed for. */
export interface ManualSnapshot {
  months: number;
  shared: boolean;
  shopIds: string[];
}

export interface ShopOption {
  value: string;
  label: string;
}

/** Other settings of points are just being saved, or wait for another try. */
export class ParentScoreSettingsBlocked extends Error {
  constructor() {
    super(t('scoreExpireBusy'));
  }
}

/**
 * Numbers as text pass as well: '12' is a shop, while '-1', '' and null are not, the last two
 * because they convert to 0.
 */
const isShopId = (id: unknown) => Number.isInteger(Number(id)) && Number(id) > 0;
const isPeriod = (months: number) =>
  Number.isInteger(months) && months >= 1 && months <= MOST_MONTHS;

/**
 * Nothing stored gives an empty record, which monthsIn then reads as 0 months. Text that parses to
 * null, a list or a plain value is refused like broken JSON.
 */
function parseSetting(text: unknown): CleanupConfig {
  if (text === undefined || text === null || text === '') return {};
  const invalid = () => new Error(t('scoreExpireConfigInvalid'));
  let record: CleanupConfig;
  try {
    record = typeof text === 'string' ? JSON.parse(text) : (text as CleanupConfig);
  } catch {
    throw invalid();
  }
  const isRecord = record && typeof record === 'object' && !Array.isArray(record);
  // A missing periodType counts as ''. Another unit of time is refused, since its number would
  // otherwise be read as months.
  if (!isRecord || !['', 'month'].includes(record.periodType ?? '')) throw invalid();
  return record;
}

/**
 * Without a usable period the standard applies if expiry is on: { flag: 1 } gives 6, {} gives 0
 * and { months: '12' } gives 12. Text that is no number comes out as NaN, which loadSettings
 * refuses.
 */
function monthsIn({ months, flag }: CleanupConfig) {
  const isMissing = !months || Number(months) < 1;
  const standard = Number(flag) === 1 ? STANDARD_MONTHS : 0;
  return isMissing ? standard : Number(months);
}

/** How long customers' points last, and ending the old ones by hand. */
export class ScoreExpireStore {
  /**
   * Unit and shop are fixed at creation, so ownerCurrent turns false once the user moves to
   * another shop and the store refuses to work on.
   */
  readonly ownerUnitId = stores.commonStore.unitId;
  readonly ownerShopId = stores.commonStore.shopId;
  months = 0;
  autoEnabled = false;
  loading = false;
  saving = false;
  submitting = false;
  loaded = false;
  loadError = '';
  /** The stored period is too long; a new one may replace it. */
  repairableConfig = false;
  /**
   * Values of a save that failed, kept for retrySave. While they are set, runs by hand are
   * blocked; a successful load or save clears them.
   */
  failedSave?: Expiry & { onlyDisableAuto: boolean } = undefined;
  selectedShopIds: string[] = [String(stores.commonStore.shopId)];
  private readonly manualKey = new SaveKey('expire points');

  constructor(readonly parent?: ScoreStore) {
    // failedSave and selectedShopIds are observed by reference, so they must be replaced as a
    // whole; a change inside them would not reach observers.
    makeAutoObservable<ScoreExpireStore, 'manualKey'>(this, {
      parent: false,
      manualKey: false,
      failedSave: observableRef,
      selectedShopIds: observableRef,
    });
  }

  get ownerCurrent() {
    const { unitId, shopId } = stores.commonStore;
    return unitId === this.ownerUnitId && shopId === this.ownerShopId;
  }

  get busy() {
    return this.loading || this.saving || this.submitting;
  }

  get parentBlocked() {
    return Boolean(this.parent?.savingScoreSettings || this.parent?.failedEarnRule);
  }

  get shared() {
    return Boolean(stores.commonStore.salesClientScoreShare);
  }

  /**
   * Blocks runs by hand and switching automatic expiry on, but still lets it be switched off.
   */
  get chainBlocked() {
    return stores.commonStore.useChainScore || stores.commonStore.isChainShop;
  }

  get mayChange() {
    return stores.userStore.isBoss() && hasScoreEditPermission();
  }

  /** What a run by hand does, or why there is none. */
  get manualNote(): TextKey {
    if (this.chainBlocked) return 'scoreExpireChainUnsupported';
    return this.mayChange ? 'scoreExpireNowTip' : 'scoreExpirePermissionDenied';
  }

  /**
   * Answers without throwing what submitManual checks. The chosen shops are not part of it, so
   * submitManual can still refuse them.
   */
  get canSubmit() {
    const isReady = this.ownerCurrent && this.loaded && isPeriod(this.months) && !this.failedSave;
    return isReady && !this.parentBlocked && !this.busy && !this.chainBlocked && this.mayChange;
  }

  get saveFailureMessage() {
    const count = this.failedSave?.months ?? this.months;
    return t('scoreExpireSaveFailed', { period: t('scoreExpireMonthsValue', { count }) });
  }

  /** The shops of the unit, and the current one in any case. */
  get shopOptions(): ShopOption[] {
    const { shops, unitId, shopId, shopDetail } = stores.commonStore;
    const options = shops
      .filter((shop) => Number(shop.unitId) === Number(unitId) && isShopId(shop.id))
      .map(({ id, name }) => ({ value: String(id), label: name }));
    // The current shop is the initial selection, so it is put in front if the list lacks it;
    // otherwise that selection would be refused as unknown.
    const isKnown = options.some(({ value }) => value === String(shopId));
    if (isKnown || !isShopId(shopId)) return options;
    const label = shopDetail?.name || t('scoreExpireCurrentShop');
    return [{ value: String(shopId), label }, ...options];
  }

  assertOwner() {
    if (!this.ownerCurrent) throw new Error(t('paramsError'));
  }

  /**
   * The separate error class lets saveSettings tell a busy parent from a save that failed.
   */
  assertParentReady() {
    this.assertOwner();
    if (this.parentBlocked) throw new ParentScoreSettingsBlocked();
  }

  /**
   * allowRepairable admits a store whose stored period is too long, allowFailed one with a failed
   * save. saveSettings passes both, submitManual neither.
   */
  assertReady(allowRepairable = false, allowFailed = false) {
    this.assertParentReady();
    if (this.busy) throw new Error(t('scoreExpireBusy'));
    if (!this.mayChange) throw new Error(t('scoreExpirePermissionDenied'));
    if (this.failedSave && !allowFailed) throw new Error(this.saveFailureMessage);
    const isReady =
      this.loaded || (allowRepairable && this.repairableConfig) || (allowFailed && this.failedSave);
    if (!isReady) throw new Error(t('scoreExpireRulesNotReady'));
  }

  /**
   * Being a method, this is a MobX action, so async code can change state through it after an
   * await.
   */
  private set(fields: Partial<ScoreExpireStore>) {
    Object.assign(this, fields);
  }

  async loadSettings() {
    this.assertOwner();
    if (this.busy) throw new Error(t('scoreExpireBusy'));
    this.set({ loading: true, loaded: false, loadError: '', repairableConfig: false });
    try {
      const text = await ScoreCleanupSvc.readText('expiry');
      // The user may have changed shops during the read, so the owner is checked again before the
      // answer is taken over.
      this.assertOwner();
      const record = parseSetting(text);
      const months = monthsIn(record);
      if (!Number.isInteger(months) || months < 0) throw new Error(t('scoreExpireConfigInvalid'));
      const isTooLong = months > MOST_MONTHS;
      // Set before the throw, so that the period can be shown and replaced: a stored 72 leaves
      // months at 72 and repairableConfig true, with loaded still false.
      this.set({ months, autoEnabled: Number(record.flag) === 1, repairableConfig: isTooLong });
      if (isTooLong) throw new Error(t('scoreExpireConfigInvalid'));
      this.set({ loaded: true, failedSave: undefined });
    } catch (error) {
      this.set({ loadError: (error as Error).message || t('scoreExpireLoadFailed') });
      throw error;
    } finally {
      this.set({ loading: false });
    }
  }

  async saveSettings({ months, flag }: Expiry, options: SaveOptions = {}) {
    this.assertReady(true, true);
    const { failedSave: failed, autoEnabled } = this;
    // Recognises the retry of a failed switch-off by its equal values. It still holds when a
    // failed reload has reset repairableConfig in between.
    const isRetriedStop = Boolean(
      failed?.onlyDisableAuto && failed.months === months && flag === 0 && failed.flag === 0,
    );
    const isStop = flag === 0 && months === this.months;
    // A period out of range may be written back only to stop automatic expiry. With 72 stored and
    // expiry on, 72 with flag 0 passes, while 72 with flag 1 or 71 with flag 0 is refused.
    const isOutOfRangeStop = isStop && ((this.repairableConfig && autoEnabled) || isRetriedStop);
    if (!isPeriod(months) && !(isOutOfRangeStop && Number.isInteger(months))) {
      throw new Error(t('scoreExpireInvalidMonths'));
    }
    if (flag !== 0 && flag !== 1) throw new Error(t('scoreExpireConfigInvalid'));
    // Repeated later in place of assertReady, which would fail here because saving is already
    // true.
    const check = () => {
      this.assertParentReady();
      if (!this.mayChange) throw new Error(t('scoreExpirePermissionDenied'));
      if (this.chainBlocked && flag === 1) throw new Error(t('scoreExpireChainUnsupported'));
    };
    if (this.chainBlocked && flag === 1) throw new Error(t('scoreExpireChainUnsupported'));

    this.set({ saving: true });
    const write = async () => {
      check();
      await ScoreCleanupSvc.saveCleanupConfig('expiry', { months, flag, periodType: 'month' });
    };
    const onlyDisableAuto = options.onlyDisableAuto === true;
    try {
      // A pure switch-off with an unchanged period is written directly. Any other save has to
      // settle with the yearly clearing first, even if the caller set onlyDisableAuto.
      if (onlyDisableAuto && (autoEnabled || isRetriedStop) && isStop) await write();
      else {
        const isConfirmed = options.confirmedClear === true;
        await ScoreCleanupSvc.runWithCleanupExclusion('clear', isConfirmed, write, check);
      }
      this.assertOwner();
      // After stopping a period of 72 the store stays unloaded but repairable: runs by hand remain
      // closed, and a valid period can still be saved.
      const isTooLong = months > MOST_MONTHS;
      this.set({
        months,
        autoEnabled: flag === 1,
        loaded: !isTooLong,
        repairableConfig: isTooLong,
      });
      const loadError = isTooLong ? t('scoreExpireConfigInvalid') : '';
      this.set({ loadError, failedSave: undefined });
    } catch (error) {
      // A conflict or a busy parent can be answered by the user and is not kept as a failure.
      // Other errors keep their values for retrySave.
      const isAnswered =
        error instanceof ScoreCleanupConflict || error instanceof ParentScoreSettingsBlocked;
      if (!isAnswered) this.set({ failedSave: { months, flag, onlyDisableAuto } });
      throw error;
    } finally {
      this.set({ saving: false });
    }
  }

  /**
   * The agreement to end the yearly clearing is not stored with the failed values, so it must be
   * given anew.
   */
  async retrySave({ confirmedClear }: SaveOptions = {}) {
    const { failedSave } = this;
    if (!failedSave) throw new Error(t('scoreExpireRulesNotReady'));
    const { onlyDisableAuto, ...expiry } = failedSave;
    await this.saveSettings(expiry, { onlyDisableAuto, confirmedClear: confirmedClear === true });
  }

  setSelectedShopIds(ids: string[]) {
    this.assertParentReady();
    if (!this.mayChange) throw new Error(t('scoreRulesViewOnly'));
    if (this.busy) throw new Error(t('scoreExpireBusy'));
    if (this.shared) throw new Error(t('scoreExpireScopeLocked'));
    if (!Array.isArray(ids) || !ids.length) throw new Error(t('scoreExpireSelectShop'));
    const known = this.shopOptions.map(({ value }) => value);
    // The entry for all shops wins over others beside it and is replaced by the ids known now, so
    // shops added later are not included.
    const chosen = ids.includes(ALL_SHOPS) ? known : [...new Set(ids)];
    if (!chosen.length || chosen.some((id) => !known.includes(id))) {
      throw new Error(t('scoreExpireInvalidShop'));
    }
    this.selectedShopIds = chosen;
  }

  /**
   * Shops are sorted in a copy, so the order of picking makes no difference in the comparison and
   * the selection stays untouched. With shared points the shops don't count.
   */
  getManualSnapshot(): ManualSnapshot {
    const { months, shared, selectedShopIds } = this;
    return { months, shared, shopIds: shared ? [] : [...selectedShopIds].sort() };
  }

  /** A run happens for exactly the period and the shops that were confirmed. */
  validateManualSnapshot(expected: ManualSnapshot) {
    // busy is left out on purpose of these checks, because they may run while submitting is
    // already true.
    this.assertParentReady();
    if (this.failedSave) throw new Error(this.saveFailureMessage);
    const now = this.getManualSnapshot();
    const known = this.shopOptions.map(({ value }) => value);
    const isSame =
      now.months === expected.months &&
      now.shared === expected.shared &&
      now.shopIds.join() === expected.shopIds.join();
    const isPossible = this.loaded && isPeriod(this.months) && this.mayChange && !this.chainBlocked;
    if (!isSame || !isPossible || now.shopIds.some((id) => !known.includes(id))) {
      throw new Error(t('scoreCleanupConfirmChanged'));
    }
  }

  /**
   * One shop gives { shopId: 12 }, several give { shopIds: '12,15' }. With shared points the
   * current shop stands for the run, whatever was selected.
   */
  private get manualScope() {
    const { shared, selectedShopIds } = this;
    const known = this.shopOptions.map(({ value }) => value);
    const ids = shared ? [String(stores.commonStore.shopId)] : selectedShopIds;
    const isValid =
      ids.length > 0 && ids.every((id) => isShopId(id) && (shared || known.includes(id)));
    if (!isValid) throw new Error(t('scoreExpireInvalidShop'));
    return ids.length === 1 ? { shopId: Number(ids[0]) } : { shopIds: ids.join() };
  }

  async submitManual(options: { expected?: ManualSnapshot; confirmedClear?: boolean } = {}) {
    this.assertReady();
    if (!isPeriod(this.months)) throw new Error(t('scoreExpireInvalidMonths'));
    if (this.chainBlocked) throw new Error(t('scoreExpireChainUnsupported'));
    // The scope is fixed here, before any waiting. validate compares the snapshot again, so a
    // later change of selection ends the run instead of sending the old scope.
    const jsonParam = this.manualScope;
    // Without a confirmed snapshot the present state is taken, which guards just against changes
    // from here on.
    const expected = options.expected ?? this.getManualSnapshot();
    const validate = () => this.validateManualSnapshot(expected);
    validate();
    this.set({ submitting: true });
    const post = () =>
      this.manualKey.save((hashKey) => scoreRuleApi.expireNow({ jsonParam, hashKey }));
    try {
      const isConfirmed = options.confirmedClear === true;
      return await ScoreCleanupSvc.runWithCleanupExclusion('clear', isConfirmed, post, validate);
    } finally {
      this.set({ submitting: false });
    }
  }
}
