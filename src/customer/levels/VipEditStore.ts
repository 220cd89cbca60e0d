/*
 * Keeps an editable copy of the levels of membership and sends it back as one list. loadRule has
 * VipRuleStore read the levels; fill then turns them into texts for typing, with discounts in
 * percent, and takes the snapshot that isDirty compares with. change, addLevel and removeLevel
 * work on that copy alone. save checks it through handleListData, asks before levels with members
 * go, and hands it to postLevels, which sends it through a SharedRecord. A level's place in the
 * list is its rank, so ranks are numbered anew at each save.
 */
import { makeAutoObservable, observable } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { divide, round, times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { saveParameter } from '../../core/parameters/saveParameter';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { type TextKey, t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { type VipLevel, VipRuleApi } from './VipRuleApi';
import type { VipRuleStore } from './VipRuleStore';

export const MAX_VIP_LEVEL_COUNT = 10;

/** However many decimals prices have. */
const PERCENT_DECIMALS = 2;

/** A level while it is edited, with its fields as they are typed. */
export interface EditorLevel extends Pick<VipLevel, 'id' | 'ver'> {
  /**
   * Tells levels apart while they are edited, since a new one has no id yet. change and
   * removeLevel find a level by it, and the screen uses it as the React key.
   */
  localKey: string;
  originalCustRank?: number;
  custRankName: string;
  scoreValueClause: string;
  /** In percent. */
  discount: string;
  custNum: number;
  isDefault: boolean;
  isNew: boolean;
}

type SavedLevel = Omit<VipLevel, 'custNum' | 'color' | 'darkColor'>;

interface LevelsForm {
  id?: undefined;
  levels: SavedLevel[];
}

/**
 * Gives levels from the server and levels from the editor the same shape: what is opened, what is
 * read anew and what is saved all pass through here. custRank is 0 in each of them; send puts in
 * the real place.
 */
const savedLevel = ({ id, ver, custRankName, scoreValueClause, discount }: SavedLevel) => ({
  id,
  ver,
  custRank: 0,
  custRankName,
  scoreValueClause: textOf(scoreValueClause),
  discount: Number(discount),
});

/**
 * Null and undefined become an empty text and outer blanks go, so ' Gold ' and 'Gold' count as one
 * name. The textOf option given to SharedRecord below is a different thing.
 */
const textOf = (value: unknown) => String(value ?? '').trim();

/** Why a level can't be saved, in the order in which it is told. */
function faultOf(level: EditorLevel, before: readonly EditorLevel[]): TextKey | undefined {
  const [name, score, discount] = [level.custRankName, level.scoreValueClause, level.discount].map(
    textOf,
  );
  const last = before.at(-1);
  if (!name) return 'pleaseInputVipCusName';
  if (!score) return 'vipLevelScoreRequiredTip';
  if (!discount) return 'vipLevelDiscountRequiredTip';
  // Only earlier levels are looked through, so of two namesakes the later one is at fault.
  if (before.some((other) => textOf(other.custRankName) === name))
    return 'vipLevelNameDuplicateTip';
  if (!NumberUtl.isNumber(score) || Number(score) < 0) return 'vipLevelScoreInvalidTip';
  // 100 is allowed and means the full price, 0 is not: '88.5' passes, '0' and '100.5' don't.
  const isPart = NumberUtl.isNumber(discount) && Number(discount) > 0 && Number(discount) <= 100;
  if (!isPart) return 'vipLevelDiscountInvalidTip';
  // Equal points fail as well: after '2000', '2000' is refused and '2001' passes. The level before
  // can be read as a number here, because a fault of its own would be told first.
  const rises = !last || Number(score) > Number(last.scoreValueClause);
  return rises ? undefined : 'vipLevelScoreIncreasingTip';
}

/** All levels of membership while they are edited; they are saved together. */
export class VipEditStore {
  levels: EditorLevel[] = [];
  deletedLevels: EditorLevel[] = [];
  isSaving = false;
  /** Before that nothing is added either: what is saved takes the place of all levels. */
  isLoaded = false;
  /**
   * Equals the snapshot of an empty list, so a store that hasn't loaded yet isn't dirty.
   */
  private originalSnapshot = '[]';
  private readonly record = new SharedRecord<LevelsForm, unknown>({
    // The place in the array becomes custRank and overwrites the 0 from savedLevel.
    send: ({ levels }, hashKey) =>
      VipRuleApi.saveVipRules({
        jsonParam: levels.map((level, custRank) => ({ ...level, custRank })),
        hashKey,
      }),
    readAnew: async () => {
      const { data } = await VipRuleApi.getVipRules();
      return { levels: (data.rows ?? []).map(savedLevel) };
    },
    textOf: fieldTexts(
      {},
      {
        levels: 'vipLevels',
        custRankName: 'name',
        scoreValueClause: 'requiredPoints',
        discount: 'discount',
      },
    ),
  });

  constructor(
    readonly vipRuleStore: VipRuleStore,
    readonly onSaveSuccess?: () => void,
  ) {
    // The other store, the callback and the record stay plain fields. As record is private, it has
    // to be named in the type argument, or TypeScript wouldn't accept it as a key.
    makeAutoObservable<VipEditStore, 'record'>(this, {
      vipRuleStore: false,
      onSaveSuccess: false,
      record: false,
      deletedLevels: observable,
    });
  }

  get vipRules() {
    return this.vipRuleStore.getVipInfo();
  }

  get list() {
    return this.levels;
  }

  get isDirty() {
    // A removed level from the server counts by itself, even if an equal one was typed in its
    // place. Everything else shows in the snapshot, which holds trimmed texts in list order.
    return this.deletedLevels.length > 0 || this.createSnapshot() !== this.originalSnapshot;
  }

  /**
   * A list in spite of its name: save takes the names and the member counts from it.
   */
  get hasMemberDeletedLevels() {
    return this.deletedLevels.filter(({ custNum }) => custNum > 0);
  }

  /** Nothing can be edited before the levels are there, as they are now. */
  async loadRule() {
    await this.vipRuleStore.loadVipRules();
    // A refused load throws before this line, so isLoaded stays false and addLevel goes on
    // refusing.
    this.fill();
  }

  private fill() {
    this.isLoaded = true;
    // The first level in the answer becomes the default one, whatever its custRank says.
    this.levels = (this.vipRules ?? []).map((rule, index) =>
      this.createLevelFromRule(rule, index === 0, index),
    );
    this.deletedLevels = [];
    this.originalSnapshot = this.createSnapshot();
    this.record.opened({ levels: (this.vipRules ?? []).map(savedLevel) });
  }

  private createSnapshot() {
    return JSON.stringify(
      this.levels.map(({ custRankName, scoreValueClause, discount, isDefault }) => [
        textOf(custRankName),
        textOf(scoreValueClause),
        textOf(discount),
        isDefault,
      ]),
    );
  }

  /**
   * Discounts arrive as a part of the price and are typed in percent: 0.885 times 100, rounded to
   * two decimals, gives '88.5'. The index keeps localKey unique even if two rules had the same
   * custRank.
   */
  createLevelFromRule(rule: VipLevel, isDefault: boolean, index: number): EditorLevel {
    const { id, ver, custRank, custRankName, scoreValueClause, discount, custNum } = rule;
    return {
      id,
      ver,
      localKey: `server_${custRank}_${index}`,
      originalCustRank: custRank,
      custRankName,
      scoreValueClause,
      isDefault,
      discount: String(round(times(discount || 0, 100), PERCENT_DECIMALS)),
      custNum: custNum ?? 0,
      isNew: false,
    };
  }

  /**
   * The list length joins the time in localKey, so two levels added within the same millisecond
   * still differ.
   */
  createEmptyLevel(): EditorLevel {
    return {
      localKey: `new_${Date.now()}_${this.levels.length}`,
      custRankName: '',
      scoreValueClause: '',
      discount: '',
      custNum: 0,
      isDefault: false,
      isNew: true,
    };
  }

  addLevel() {
    if (!this.isLoaded || this.levels.length >= MAX_VIP_LEVEL_COUNT) return false;
    this.levels.push(this.createEmptyLevel());
    return true;
  }

  /**
   * A level that is no longer in the list is passed over. Values go in as typed, unchecked.
   */
  change(level: EditorLevel, fields: Partial<EditorLevel>) {
    const found = this.levels.find(({ localKey }) => localKey === level.localKey);
    if (found) Object.assign(found, fields);
  }

  removeLevel(level: EditorLevel) {
    const found = this.levels.find(({ localKey }) => localKey === level.localKey);
    if (!found || found.isDefault) return;
    this.levels = this.levels.filter((other) => other !== found);
    // A new level that is removed again leaves no trace, so adding and removing one doesn't make
    // the store dirty.
    if (!found.isNew) this.deletedLevels.push(found);
  }

  /** What is saved, or nothing after the first fault was told. */
  handleListData(): SavedLevel[] | undefined {
    const { levels } = this;
    const count = { count: MAX_VIP_LEVEL_COUNT };
    // An empty list is a fault of its own. Otherwise each level is checked against the ones before
    // it, and the first fault in list order is told, unless there are too many levels, which goes
    // first.
    const fault = levels.length
      ? levels.map((level, index) => faultOf(level, levels.slice(0, index))).find(Boolean)
      : 'vipLevelRequiredFieldsTip';
    if (levels.length > MAX_VIP_LEVEL_COUNT) AppAlert.alert(t('vipLevelMaxCountTip', count));
    else if (fault) AppAlert.alert(t(fault));
    else {
      // Turns percent back into a part of the price: '88.5' becomes 0.885.
      return levels.map((level, custRank) => ({
        id: level.id,
        ver: level.ver,
        custRank,
        custRankName: textOf(level.custRankName),
        scoreValueClause: textOf(level.scoreValueClause),
        discount: divide(round(Number(level.discount), PERCENT_DECIMALS), 100),
      }));
    }
  }

  async save() {
    const records = this.handleListData();
    if (!records) return;
    const lost = this.hasMemberDeletedLevels;
    const names = listed(lost.map(({ custRankName }) => custRankName));
    const num = lost.reduce((sum, { custNum }) => sum + custNum, 0);
    const message = t('vipLevelMembersMove', { names, num });
    // Only levels with members raise the question. Whoever declines keeps the edits, and nothing
    // is sent.
    if (lost.length && !(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await this.postLevels(records);
  }

  async postLevels(records: SavedLevel[]) {
    // While one save is running, another call sends nothing.
    if (this.isSaving) return;
    this.setSaving(true);
    try {
      await withLoading(async () => {
        await this.record.save({ levels: records.map(savedLevel) });
        // Counts the levels that the record holds as saved, or those that were sent if it holds
        // none. This step shares the try with the save: if it fails, the error is shown and the
        // edits still count as unsaved.
        await this.saveVipLevelCount(this.record.saved?.levels.length ?? records.length);
      });
    } catch (error) {
      showError(error);
      return;
    } finally {
      this.setSaving(false);
    }
    // Has to come before onSaveSuccess: the settings screen goes back there, and isDirty must be
    // false by then.
    this.markSaved();
    Toast.success(t('vipLevelSaveSuccessRecalcTip'));
    // The levels are saved by now, so neither this load nor the sync below is waited for before
    // the callback runs.
    loadInBackground(() => this.vipRuleStore.loadVipRules());
    // Filters and pickers take the levels from the device.
    DbSyncSvc.execTasks(['sc_dict', 'sc_user_cust'], true).catch(() => undefined);
    this.onSaveSuccess?.();
  }

  private markSaved() {
    this.deletedLevels = [];
    this.originalSnapshot = this.createSnapshot();
  }

  /**
   * An action of its own, because postLevels also resets the flag after an await, where MobX no
   * longer counts the code as part of the calling action.
   */
  private setSaving(isSaving: boolean) {
    this.isSaving = isSaving;
  }

  saveVipLevelCount(count: number) {
    return saveParameter('custRank_count', count);
  }
}
