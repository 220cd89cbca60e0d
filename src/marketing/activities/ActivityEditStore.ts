import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { FormDraft } from '../../core/saving/FormDraft';
import { type FieldText, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { nameLimit } from '../../core/texts/nameLimit';
import { captioned, listed } from '../../core/texts/punctuation';
import { Validators } from '../../core/texts/Validators';
import { GoodsSvc } from '../../db/GoodsSvc';
import {
  ActGroupFlag,
  ActivityApi,
  type ActivityGoods,
  type ActivityRecord,
  SpuRange,
} from './ActivityApi';
import { type ActivityKind, isOurs, shopOf, shopsOf } from './activityKinds';
import { type ActivityRule, type RuleStep, readRule, ruleForm } from './activityRule';
import { RuleItem } from './RuleItem';
import { mostSteps, type StepField, stepFault } from './stepFault';

/** A copy is created too, from the activity that `actId` names. */
export type EditType = 'create' | 'update' | 'query';

export interface ActivityOpening {
  type?: EditType;
  actId?: number;
  condition?: ActivityRule['condition'];
  fromOperation?: boolean;
  /** What a new activity begins with. */
  spus?: PickedGoods[];
  actDateRange?: { startDate: string | Date; endDate: string | Date };
}

export interface PickedGoods {
  tenantSpuId: number;
  name: string;
}

interface Shop {
  id: number;
  name: string;
}

type HiddenActions =
  'beginEdit' | 'setGoods' | 'takeOver' | 'checkRule' | 'setConflicts' | 'setSpus' | 'goOnWith';

const TYPED = [
  'actName',
  'startDate',
  'endDate',
  'shops',
  'spuRange',
  'spus',
  'spuRangeParam',
  'isLadder',
  'condition',
  'perform',
] as const;

/** A new one, as a draft keeps it. */
type Typed = Pick<ActivityEditStore, (typeof TYPED)[number]> & { steps: RuleStep[] };

const ALL = -1;
const MOST_IDS_AT_ONCE = 200;
const FIELDS: StepField[] = ['num', 'value'];

type ActivityForm = ReturnType<ActivityEditStore['formData']>['jsonParam'];

const NAMES: Record<string, TextKey | undefined> = {
  id: undefined,
  ver: undefined,
  shopId: undefined,
  spuInclude: undefined,
  shopIds: 'applicableStores',
  spuRange: 'activityGoods',
  spuList: 'activityGoods',
};

function activityText(field: string, form: ActivityForm): FieldText | undefined {
  if (field === 'actName') return { name: t('activityName'), value: form.actName };
  if (field === 'startDate')
    return { name: t('startDate'), value: DateUtl.dateText(form.startDate) };
  if (field === 'endDate') return { name: t('endDate'), value: DateUtl.dateText(form.endDate) };
  const name = field in NAMES ? NAMES[field] : 'activityRule';
  return name && t(name);
}

const entryOf = ({ tenantSpuId, name }: PickedGoods): ActivityGoods => ({
  spuId: Number(tenantSpuId),
  spuName: name,
});

/** Those of the goods that the shop still has. */
async function stillKnown(goods: readonly ActivityGoods[]) {
  const pages: Promise<{ tenantSpuId: number }[]>[] = [];
  for (let start = 0; start < goods.length; start += MOST_IDS_AT_ONCE) {
    const ids = goods.slice(start, start + MOST_IDS_AT_ONCE).map(({ spuId }) => spuId);
    pages.push(GoodsSvc.checkContainSpuItemWithSPUDs(ids));
  }
  const known = new Set((await Promise.all(pages)).flat().map((item) => Number(item.tenantSpuId)));
  return goods.filter(({ spuId }) => known.has(Number(spuId)));
}

const MOST_NAMES = 3;

/** One activity of any kind while it is read, made, changed or copied. */
export class ActivityEditStore {
  editType: EditType;
  /** As it was loaded; none while a new one or a copy is made. */
  record?: ActivityRecord = undefined;

  actName = '';
  startDate = '';
  endDate = '';
  /** None means all. */
  shops: Shop[] = [];
  spuRange?: SpuRange = undefined;
  spus: ActivityGoods[] = [];
  /** The goods are whatever this filter finds when the activity is saved. */
  spuRangeParam?: object = undefined;
  conflictSpu: number[] = [];

  isLadder = false;
  condition: ActivityRule['condition'];
  perform: ActivityRule['perform'] = 'money';
  ruleItems: RuleItem[] = [new RuleItem()];

  readonly draft = new FormDraft<Typed>(() => `activity ${this.kind.type}`, {
    read: () => (this.hasChanges ? this.typed : undefined),
    write: (typed) => this.goOnWith(typed),
  });

  /** Editing began from the activity's own page, which shows it again afterwards. */
  returnsToView = false;
  /** From the first try to save on, all that is missing is marked. */
  showsMissing = false;
  private isReady: boolean;
  /** The record as the server has it, as far as this device knows. */
  private newest?: ActivityRecord;
  protected opened: unknown[];
  private readonly shared = new SharedRecord<ActivityForm, unknown>({
    what: 'activity',
    send: (form, hashKey) => {
      const { jsonParam: _own, ...fields } = this.formData();
      const { spuList: _goods, ...loaded } = this.kind.goesBackWhole ? (this.newest ?? {}) : {};
      return this.kind.save({ jsonParam: { ...loaded, ...form, hashKey }, ...fields });
    },
    readAnew: async () => {
      const now = new ActivityEditStore(this.kind, { type: 'update', actId: this.record?.id });
      await now.loadDetails();
      this.newest = now.record;
      return now.formData().jsonParam;
    },
    textOf: activityText,
  });
  private readonly loads = new NewestRequest();
  private readonly lookups = new NewestRequest();

  /** The names of the activities that have them. */
  private rivals: string[] = [];

  /** What was typed for the rule type that isn't shown. */
  private otherRuleItems: RuleItem[] = [];

  constructor(
    readonly kind: ActivityKind,
    readonly opening: ActivityOpening = {},
  ) {
    const { type = 'create', actId, condition = 'money', spus, actDateRange } = opening;
    this.editType = type;
    this.condition = condition;
    this.isReady = !actId;
    const { commonStore } = stores;
    this.shops = [shopOf({ value: commonStore.shopId, name: commonStore.shopDetail?.name })];
    makeObservable<ActivityEditStore, 'isReady' | 'opened' | 'content' | HiddenActions>(this, {
      editType: observable,
      record: observableRef,
      actName: observable,
      startDate: observable,
      endDate: observable,
      shops: observableRef,
      spuRange: observable,
      spus: observableRef,
      spuRangeParam: observableRef,
      conflictSpu: observableRef,
      isLadder: observable,
      condition: observable,
      perform: observable,
      ruleItems: observableRef,
      returnsToView: observable,
      showsMissing: observable,
      missing: computed,
      isReady: observable,
      opened: observableRef,
      content: computed,
      hasChanges: computed,
      conflictingGoods: computed,
      clash: computed,
      beginEdit: action,
      setGoods: action,
      show: action,
      takeOver: action,
      setName: action,
      setDay: action,
      setShops: action,
      setSpuRange: action,
      chooseGoods: action,
      takeAllMatching: action,
      setRuleType: action,
      addStep: action,
      removeStep: action,
      checkStep: action,
      typeStep: action,
      retypeStep: action,
      checkRule: action,
      setConflicts: action,
      setSpus: action,
      removeConflictingGoods: action,
      goOnWith: action,
    });
    this.opened = this.content;
    if (spus?.length) this.chooseGoods(spus);
    if (actDateRange) {
      this.startDate = `${DateUtl.dateStr(actDateRange.startDate)} 00:00:00`;
      this.endDate = `${DateUtl.dateStr(actDateRange.endDate)} 23:59:59`;
    }
  }

  // --- What is shown

  get canEdit() {
    return this.editType !== 'query' && this.isReady;
  }

  /** Nothing can be changed or saved before it is there. */
  get isLoaded() {
    return this.isReady;
  }

  get groupFlag() {
    return this.record?.groupFlag;
  }

  get isCreateByCurrentShop() {
    return !this.record || Number(this.record.shopId) === Number(stores.commonStore.shopId);
  }

  /** Whether the activity as such can be changed, or a copy only. */
  get isChangeable() {
    const isOver = this.groupFlag === ActGroupFlag.ended;
    return this.isReady && !isOver && (!this.record || isOurs(this.record, this.kind));
  }

  get takesGoods() {
    const { record, kind } = this;
    if (this.editType !== 'query' || record?.spuRange !== SpuRange.part) return false;
    const shops = shopsOf(record);
    const isHere = shops.some(({ value }) => Number(value) === stores.commonStore.shopId);
    if (shops.length && !isHere && !isOurs(record, kind)) return false;
    return kind.takesGoods.includes(record.groupFlag);
  }

  get mayAddStep() {
    return this.canEdit && this.isLadder && this.ruleItems.length < mostSteps(this.kind.type);
  }

  get shopsText() {
    return listed(this.shops.map(({ name }) => name)) || t('allShops');
  }

  get goodsText() {
    if (this.spuRange === SpuRange.all) return t('allGoods');
    if (this.spuRange === SpuRange.exceptSpecial) return t('exceptSpecialGoodsTip');
    if (!this.spuRange) return '';
    return this.spuRangeParam ? t('partGoods') : t('chosenStyleCount', { count: this.spus.length });
  }

  protected get content() {
    const { shops, ruleItems } = this;
    const steps = ruleItems.flatMap(({ num, value }) => [num, value]);
    return [
      this.actName,
      this.startDate,
      this.endDate,
      shops.map(({ id }) => id).join(),
      this.spuRange,
      this.spus,
      this.spuRangeParam,
      this.isLadder,
      this.condition,
      this.perform,
      steps.join(),
    ];
  }

  get hasChanges() {
    return this.canEdit && this.content.some((part, index) => part !== this.opened[index]);
  }

  /** Made from goods or from another activity, it is there again with a few taps. */
  get keepsDraft() {
    const { actId, spus } = this.opening;
    return this.editType === 'create' && !actId && !spus?.length;
  }

  private get typed(): Typed {
    const steps = this.ruleItems.map(({ num, value }) => ({ num, value }));
    return { ...(Object.fromEntries(TYPED.map((key) => [key, this[key]])) as Typed), steps };
  }

  private goOnWith({ steps, ...typed }: Typed) {
    Object.assign(this, typed);
    this.ruleItems = steps.map((step) => new RuleItem(step));
    return this.shared.resume();
  }

  // --- Loading

  /** Says whether a copy lacks goods that the shop no longer has. */
  async loadDetails(): Promise<{ showCopyTips: boolean }> {
    const { actId } = this.opening;
    const isCopy = this.editType === 'create';
    const isShort = await this.loads.run(async (isNewest) => {
      const data = await this.kind.load(actId);
      const offered = data.spuList ?? [];
      const goods = isCopy ? await stillKnown(offered) : offered;
      // What somebody has typed meanwhile stays.
      if (isNewest() && !this.hasChanges) this.takeOver(data, goods, isCopy);
      return goods.length < offered.length;
    });
    return { showCopyTips: Boolean(isShort) };
  }

  private takeOver(record: ActivityRecord, goods: ActivityGoods[], isCopy: boolean) {
    const rule = readRule(this.kind.type, record);
    this.record = isCopy ? undefined : record;
    this.newest = this.record;
    this.actName = record.actName;
    this.startDate = isCopy ? '' : record.startDate;
    this.endDate = isCopy ? '' : record.endDate;
    this.shops = shopsOf(record).map(shopOf);
    this.spuRange = record.spuRange;
    this.spus = isCopy
      ? goods.map(({ spuId, spuName, execVal }) => ({
          spuId,
          spuName,
          ...(execVal && { execVal }),
        }))
      : goods;
    // The activity has its goods now, however they were chosen.
    this.spuRangeParam = undefined;
    this.isLadder = rule.isLadder;
    this.condition = rule.condition;
    this.perform = rule.perform;
    this.ruleItems = rule.steps.map((step) => new RuleItem(step));
    this.otherRuleItems = [];
    this.conflictSpu = [];
    this.isReady = true;
    this.opened = this.content;
    this.shared.opened(isCopy ? undefined : this.formData().jsonParam);
  }

  /** From reading to changing; with what others did to it meanwhile. */
  async edit() {
    await this.loadDetails();
    this.beginEdit();
  }

  protected beginEdit() {
    if (!this.isChangeable) return;
    this.returnsToView = true;
    this.editType = 'update';
  }

  /** After a save that keeps the page open. What it shows isn't changed until it is loaded again. */
  show() {
    this.returnsToView = false;
    this.editType = 'query';
  }

  // --- Fields

  /** Takes a name, or says why not. */
  setName(text: string): TextKey | undefined {
    const name = text.trim();
    if (!name) return 'inputScoreMultipleName';
    if (name.length > nameLimit(name, this.kind.nameCharacters)) return 'nameLengthLimit';
    if (Validators.hasEmoji(name)) return 'mNameCantHasEmoji';
    this.actName = name;
    return undefined;
  }

  setDay(field: 'startDate' | 'endDate', date: Date): TextKey | undefined {
    const isStart = field === 'startDate';
    const time = `${DateUtl.dateStr(date)} ${isStart ? '00:00:00' : '23:59:59'}`;
    const other = isStart ? this.endDate : this.startDate;
    if (other && (isStart ? time > other : time < other)) {
      return isStart ? 'startTimeBeforeEndTime' : 'endTimeLaterStartTime';
    }
    this[field] = time;
    return undefined;
  }

  setShops(shops: Shop[]) {
    this.shops = shops.map(({ id, name }) => ({ id, name }));
  }

  setSpuRange(range: SpuRange) {
    this.spuRange = range;
    this.spus = [];
    this.spuRangeParam = undefined;
  }

  /** Who has ticked nothing, and had nothing ticked, leaves it as it was. */
  chooseGoods(goods: readonly PickedGoods[]) {
    if (goods.length || this.spus.length) this.setGoods(goods.map(entryOf));
  }

  protected setGoods(spus: ActivityGoods[]) {
    this.setSpuRange(SpuRange.part);
    this.spus = spus;
  }

  takeAllMatching(params: object) {
    this.setSpuRange(SpuRange.part);
    this.spuRangeParam = params;
  }

  // --- The rule

  get rule(): ActivityRule {
    const { isLadder, condition, perform } = this;
    const steps = this.ruleItems.map(({ num, value }) => ({ num, value }));
    return { isLadder, condition, perform, steps };
  }

  get isRuleEmpty() {
    return this.ruleItems.every(({ isEmpty }) => isEmpty);
  }

  /** Another sort of rule begins anew. */
  setRuleType(type: Partial<Pick<ActivityRule, 'isLadder' | 'perform'>>) {
    const left = this.ruleItems;
    const isSwitched = type.isLadder !== undefined && type.isLadder !== this.isLadder;
    Object.assign(this, type);
    this.ruleItems = [new RuleItem()];
    if (!this.kind.keepsBothRules || !isSwitched) return;
    if (this.otherRuleItems.length) this.ruleItems = this.otherRuleItems;
    this.otherRuleItems = left;
    this.checkAgain();
  }

  addStep() {
    this.ruleItems = [...this.ruleItems, new RuleItem()];
  }

  removeStep(item: RuleItem) {
    const left = this.ruleItems.filter((other) => other !== item);
    this.ruleItems = left.length ? left : [new RuleItem()];
    this.checkAgain();
  }

  /** What it puts right elsewhere is right at once. */
  typeStep(item: RuleItem, field: StepField, text: string) {
    item.type(field, text);
    this.checkAgain();
  }

  /** A wrong entry is typed anew. What was wrong with it stays to be read. */
  retypeStep(item: RuleItem, field: StepField) {
    if (item.faults[field]) item[field] = '';
  }

  /** When a field is left: its neighbours may be right now, or no longer. */
  checkStep(item: RuleItem, field: StepField) {
    item.setFault(field, this.faultOf(item, field));
    this.checkAgain();
  }

  private checkAgain() {
    for (const item of this.ruleItems) {
      for (const field of FIELDS) {
        if (item.faults[field]) item.setFault(field, this.faultOf(item, field));
      }
    }
  }

  private faultOf(item: RuleItem, field: StepField) {
    return stepFault(this.kind.type, this.rule, this.ruleItems.indexOf(item), field);
  }

  private checkRule() {
    const { rule, kind } = this;
    for (const [index, item] of this.ruleItems.entries()) {
      for (const field of FIELDS) item.setFault(field, stepFault(kind.type, rule, index, field));
    }
    return this.ruleItems.every(({ faults }) => !faults.num && !faults.value);
  }

  // --- Other activities of the same days

  /** Gives true when the answer is there and still counts. */
  async findConflicts() {
    const { startDate, endDate, shops, record } = this;
    this.setConflicts([]);
    if (!startDate || !endDate) {
      this.lookups.drop();
      return false;
    }
    const shopIds = shops.map(({ id }) => id).join();
    const actType = this.kind.type;
    const jsonParam = { actType, startDate, endDate, shopIds, ...(record && { actId: record.id }) };
    const isDone = await this.lookups.run(async (isNewest) => {
      const { data } = await ActivityApi.fetchActConflictSpu({ jsonParam });
      if (isNewest()) this.setConflicts(data.rows ?? [], data.actNames);
      return true;
    });
    return Boolean(isDone);
  }

  private setConflicts(ids: number[], activities: string[] = []) {
    this.conflictSpu = ids;
    this.rivals = activities;
  }

  /** Which goods are taken and by which activities, as far as that is known. */
  async namesInTheWay(): Promise<string[]> {
    const { conflictSpu, conflictingGoods, rivals } = this;
    const ids = conflictingGoods.length ? conflictingGoods.map(({ spuId }) => spuId) : conflictSpu;
    const goods = await GoodsSvc.checkContainSpuItemWithSPUDs(ids.slice(0, MOST_NAMES));
    const more = ids.length > MOST_NAMES ? '…' : '';
    return [
      goods.length ? captioned(t('goods'), listed(goods.map(({ name }) => name)) + more) : '',
      rivals.length ? captioned(t('marketingActivities'), listed(rivals)) : '',
    ].filter(Boolean);
  }

  get isAllTaken() {
    return this.conflictSpu[0] === ALL;
  }

  /** The chosen goods that another activity has. */
  get conflictingGoods() {
    const taken = new Set(this.conflictSpu.map(Number));
    return this.spus.filter(({ spuId }) => taken.has(Number(spuId)));
  }

  /** What stands in the way of these days, shops and goods. */
  get clash(): TextKey | undefined {
    if (!this.conflictSpu.length) return undefined;
    if (this.isAllTaken) return 'cannotCreateFullReductionNow';
    if (this.spuRange && this.spuRange !== SpuRange.part) return 'currentTimeGoodsHasConflict';
    return this.conflictingGoods.length ? 'currentTimeGoodsHasConflictTip' : undefined;
  }

  removeConflictingGoods() {
    const taken = new Set(this.conflictingGoods);
    this.spus = this.spus.filter((entry) => !taken.has(entry));
  }

  /** Looks again whenever days, shops or goods change. Gives the end of it. */
  watchConflicts(onClash: () => void, onError: (error: unknown) => void) {
    const stop = reaction(
      () => [
        this.canEdit,
        this.startDate,
        this.endDate,
        this.shops,
        this.spuRange,
        this.spus,
        this.spuRangeParam,
      ],
      async () => {
        if (!this.canEdit) return;
        try {
          if ((await this.findConflicts()) && this.canEdit && this.clash) onClash();
        } catch (error) {
          onError(error);
        }
      },
      // It can begin with days, goods and shops.
      { equals: (a, b) => a.every((part, index) => part === b[index]), fireImmediately: true },
    );
    return () => {
      stop();
      this.lookups.drop();
    };
  }

  // --- Saving

  /** What stands at the fields that are still empty. */
  get missing(): Partial<Record<'actName' | 'startDate' | 'endDate' | 'goods', TextKey>> {
    const hasGoods = this.spuRange !== SpuRange.part || this.spuRangeParam || this.spus.length;
    return {
      ...(!this.actName && { actName: 'inputScoreMultipleName' }),
      ...(!this.startDate && { startDate: 'pleaseSelectStartDate' }),
      ...(!this.endDate && { endDate: 'pleaseSelectFinishDate' }),
      ...(!(this.spuRange && hasGoods) && { goods: 'pleaseChooseGoods' }),
    };
  }

  /** The first thing that keeps the activity from being saved. */
  check(): TextKey | undefined {
    const isRuleGood = this.checkRule();
    const { actName, startDate, endDate, goods } = this.missing;
    return actName ?? startDate ?? endDate ?? (isRuleGood ? goods : 'pleaseInputRule');
  }

  formData() {
    const { record, spuRange, spuRangeParam } = this;
    const isListed = spuRange === SpuRange.part && !spuRangeParam;
    // Goods that were taken out and chosen again are still the same row.
    const rows = new Map(record?.spuList?.map((entry) => [Number(entry.spuId), entry.id]));
    const spuList = this.spus.map((entry) => ({ id: rows.get(Number(entry.spuId)), ...entry }));
    return {
      jsonParam: {
        ...(record && { id: record.id, ver: record.ver }),
        shopId: record?.shopId ?? stores.commonStore.shopId,
        shopIds: this.shops.map(({ id }) => id).join() || String(ALL),
        actName: this.actName,
        startDate: this.startDate,
        endDate: this.endDate,
        spuRange,
        ...(isListed && { spuList }),
        spuInclude: true,
        ...ruleForm(this.kind.type, this.rule),
      },
      fromOperation: Boolean(this.opening.fromOperation),
      ...(spuRangeParam && { spuRangeParam: { spuQryParam: spuRangeParam } }),
    };
  }

  async commit() {
    const fault = this.check();
    runInAction(() => {
      this.showsMissing = Boolean(fault);
    });
    if (fault) throw new Error(t(fault));
    const saved = this.content;
    // The server looks itself, and whoever looks after the save finds this activity.
    this.lookups.drop();
    await this.shared.save(this.formData().jsonParam);
    runInAction(() => {
      this.opened = saved;
    });
  }

  /** Adds to what the activity has, and saves it at once. */
  async addGoods(goods: readonly PickedGoods[]) {
    const known = new Set(this.spus.map(({ spuId }) => Number(spuId)));
    const added = goods.map(entryOf).filter(({ spuId }) => !known.has(spuId));
    if (added.length) await this.saveGoods([...added, ...this.spus]);
  }

  /** Saves the activity at once with these goods, or keeps those that it had. */
  async saveGoods(spus: ActivityGoods[]) {
    const before = this.spus;
    this.setSpus(spus);
    try {
      await this.commit();
    } catch (error) {
      this.setSpus(before);
      throw error;
    }
  }

  private setSpus(spus: ActivityGoods[]) {
    this.spus = spus;
  }
}
