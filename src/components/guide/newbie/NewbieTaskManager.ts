import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { AppStorage } from '../../../core/AppStorage';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { captureSession, sessionName } from '../../../core/loading/captureSession';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { stores } from '../../../core/stores';
import { i18n, isChineseLocale } from '../../../core/texts/i18n';
import { navigationRef } from '../../../navigation/navigationRef';
import { operation } from '../../../net/operation';
import {
  isStepReady,
  type NewbieTaskCode,
  NewbieTaskSteps,
  shownBefore,
  TaskStatus,
  type TaskStepKey,
} from './newbieTaskSteps';
import { showTask } from './newbieTasks';

export interface NewbieTask {
  code: NewbieTaskCode;
  title: string;
  state: TaskStatus;
}

/** Another way to reach customers, offered beside the tasks. */
interface CustomerWay {
  code: string;
  title: string;
  desc?: string;
  url?: string;
}

interface TaskList {
  mustSet?: NewbieTask[];
  compulsory?: NewbieTask[];
  marketReceiveCustFunc?: CustomerWay[];
  cardHidden?: boolean;
  cardClosable?: boolean;
}

const cardKey = () => `firstStepsGone ${sessionName()}`;

const RECOMMENDED = 2;
/** Cards, ratios and devices have no sense before there are goods, a sale and people. */
const BASICS: NewbieTaskCode[] = [
  'createSpu',
  'createPurBill',
  'createSalesBill',
  'authEmployee',
  'createCustomer',
];
const { Uncompleted, InProgress, Completed, ReOpen } = TaskStatus;

const getBeginnerTasks = operation<TaskList | undefined>('vx-rofa-getBeginnerTasks');
const updateProgress = operation('vx-rofa-updateBeginnerTaskProgress');

export const isTaskDone = ({ state }: NewbieTask) => state === Completed || state === ReOpen;
const isRunning = ({ state }: NewbieTask) => state === InProgress || state === ReOpen;

/** The server names them in Chinese. */
function titleOf({ code, title }: NewbieTask) {
  const key = `newbieTask_${code}`;
  const own = i18n.t(key);
  return isChineseLocale() || own === key ? title : own;
}

/** The first jobs of a new shop: how far the user is, and the one that is being shown to him. */
export class NewbieTaskManager {
  private static instance?: NewbieTaskManager;

  static shared() {
    NewbieTaskManager.instance ??= new NewbieTaskManager();
    return NewbieTaskManager.instance;
  }

  private _currentTask?: NewbieTaskCode = undefined;
  /** The user has just chosen it; otherwise it goes on from an earlier start. */
  isChosen = false;
  private _newbieTasks?: TaskList = undefined;
  private readonly doneSteps = new Set<TaskStepKey>();
  private isScanPayReported = false;
  /** An older list never takes the place of a newer one. */
  private loads = 0;

  /** As this device knows it from the last time: true until it has looked. */
  private isCardGone = true;

  private constructor() {
    makeAutoObservable<NewbieTaskManager, '_newbieTasks' | 'isScanPayReported' | 'loads'>(
      this,
      { _newbieTasks: observableRef, isScanPayReported: false, loads: false },
      { autoBind: true },
    );
    EventBus.on(EventTypes.PRINTER_SIGN_SUCCESS, () => loadInBackground(this.loadTasks));
    EventBus.on(EventTypes.ONLINE_PAY_OPEN, this.reconcileUseScanPayIfNeeded);
  }

  get currentTask() {
    return this._currentTask && showTask(this._currentTask) ? this._currentTask : undefined;
  }

  get newbieTasks() {
    if (!this._newbieTasks) return undefined;
    const { mustSet = [], compulsory = [], marketReceiveCustFunc = [] } = this._newbieTasks;
    const shown = (tasks: NewbieTask[]) =>
      tasks.filter(({ code }) => showTask(code)).map((task) => ({ ...task, title: titleOf(task) }));
    return { mustSet: shown(mustSet), compulsory: shown(compulsory), marketReceiveCustFunc };
  }

  get countedApplicableTasks() {
    const { mustSet = [], compulsory = [] } = this.newbieTasks ?? {};
    return [...mustSet, ...compulsory];
  }

  get recommendedTasks() {
    const open = this.countedApplicableTasks.filter((task) => !isTaskDone(task));
    const begun = open.filter(isRunning);
    const others = open.filter((task) => !isRunning(task));
    const basics = others.filter(({ code }) => BASICS.includes(code));
    return [...begun, ...(basics.length ? basics : others)].slice(0, RECOMMENDED);
  }

  get totalApplicableCount() {
    return this.countedApplicableTasks.length;
  }

  get completedApplicableCount() {
    return this.countedApplicableTasks.filter(isTaskDone).length;
  }

  get allApplicableCompleted() {
    return this.totalApplicableCount > 0 && this.countedApplicableTasks.every(isTaskDone);
  }

  private get isCardMeant() {
    const { userStore, commonStore } = stores;
    return (
      userStore.user?.extProps?.demoFlag === 1 ||
      commonStore.userBizParams.rofa_need_beginner_task === '1'
    );
  }

  get isCardHidden() {
    return !this.isCardMeant || !this._newbieTasks || this._newbieTasks.cardHidden === true;
  }

  /** The tasks aren't there yet: what stands below the card mustn't move away from under a finger. */
  get isCardExpected() {
    return this.isCardMeant && !this._newbieTasks && !this.isCardGone;
  }

  get canCloseCard() {
    return (
      !this.isCardHidden &&
      (this.allApplicableCompleted || Boolean(this._newbieTasks?.cardClosable))
    );
  }

  /** Begins with a session, and goes on with the task that was being shown. */
  async setup() {
    await this.loadTasks();
    this.startTask();
  }

  private endExpectation() {
    this.isCardGone = true;
  }

  /** Looks whether the card stood there the last time. */
  async expectCard() {
    const isSameSession = captureSession();
    const isGone = await AppStorage.load<boolean>({ key: cardKey() }).catch(() => false);
    if (!isSameSession()) return;
    runInAction(() => {
      this.isCardGone = isGone;
    });
  }

  async loadTasks() {
    const isSameSession = captureSession();
    this.loads += 1;
    const { loads } = this;
    const { data } = await getBeginnerTasks({
      deviceNo: stores.userStore.user?.deviceNo,
    }).finally(() => this.endExpectation());
    if (!isSameSession() || loads !== this.loads) return;
    runInAction(() => {
      this._newbieTasks = data;
    });
    const isGone = data?.cardHidden === true;
    AppStorage.save({ key: cardKey(), data: isGone }).catch(() => undefined);
    this.reconcileUseScanPayIfNeeded();
  }

  /** Shows the way through a task, or through the one that the server knows as begun. */
  startTask(code?: NewbieTaskCode) {
    if (!code && this.currentTask) return;
    this._currentTask = code ?? this.countedApplicableTasks.find(isRunning)?.code;
    this.isChosen = Boolean(code);
    this.doneSteps.clear();
  }

  private get steps() {
    return this.currentTask ? NewbieTaskSteps[this.currentTask] : [];
  }

  private isReady(key: TaskStepKey) {
    const step = this.steps.find((one) => one.key === key);
    return step && isStepReady(step, this.steps, (one) => this.doneSteps.has(one));
  }

  /** Whether the user is to be shown where the step is done. */
  isDue(key: TaskStepKey) {
    return Boolean(this.isReady(key)) && !this.isDone(key) && shownBefore(key).every(this.isDone);
  }

  /** Some elements serve several tasks: gives the step that is to be shown there. */
  dueOf<Key extends TaskStepKey>(...keys: Key[]): Key | undefined {
    return keys.find((key) => this.isDue(key));
  }

  /** In the task that is being shown. */
  isDone(key: TaskStepKey) {
    return this.doneSteps.has(key);
  }

  /**
   * Notes that these steps were done, whoever showed the way; each one counts as soon as its turn has
   * come. To be called when the next page is open, since the last step opens one above it.
   */
  async report(...keys: TaskStepKey[]) {
    for (const key of keys) {
      if (!this.isReady(key)) {
        await this.learnAlone(key);
        continue;
      }
      this.doneSteps.add(key);
      if (this.steps.find((step) => step.key === key)?.isLast) await this.finishTask();
    }
  }

  /** Who has done a task that nobody was showing him has learned it too. */
  private async learnAlone(key: TaskStepKey) {
    const task = this.countedApplicableTasks.find(
      ({ code }) =>
        code !== this.currentTask &&
        NewbieTaskSteps[code].some((step) => step.key === key && step.isLast),
    );
    if (task && !isTaskDone(task)) await this.tellLearned(task.code);
  }

  private async tellLearned(taskItemCode: NewbieTaskCode) {
    const row = { deviceNo: stores.userStore.user?.deviceNo, state: Completed, taskItemCode };
    await updateProgress({ jsonParam: [row] })
      .then(this.loadTasks)
      .catch(() => undefined);
  }

  private async finishTask() {
    const code = this.currentTask as NewbieTaskCode;
    const taskName = this.countedApplicableTasks.find((task) => task.code === code)?.title ?? '';
    const isSameSession = captureSession();
    this.noteDone(code);
    // At once: after a wait somebody else may stand before the till.
    navigationRef.navigate('NewbieTaskDoneScreen', { taskName });
    await this.updateTaskStatus(code, Completed).catch(() => undefined);
    if (isSameSession()) this.startTask();
  }

  /** What comes next is offered before the server has heard of it. */
  private noteDone(code: NewbieTaskCode) {
    if (!this._newbieTasks) return;
    const noted = (tasks?: NewbieTask[]) =>
      tasks?.map((task) => (task.code === code ? { ...task, state: Completed } : task));
    const { mustSet, compulsory, ...list } = this._newbieTasks;
    this._newbieTasks = { ...list, mustSet: noted(mustSet), compulsory: noted(compulsory) };
    // A list that is under way doesn't know it yet.
    this.loads += 1;
  }

  async updateTaskStatus(code: NewbieTaskCode, status: TaskStatus) {
    const deviceNo = stores.userStore.user?.deviceNo;
    const tasks = this.countedApplicableTasks;
    const isAgain =
      status === InProgress && tasks.find((task) => task.code === code)?.state === Completed;
    const others = status === InProgress ? tasks.filter((task) => task.code !== code) : [];
    const rows = [
      {
        deviceNo,
        taskItemCode: code,
        state: isAgain ? ReOpen : status,
        ...(status === Completed && { completeSource: 'guided' }),
      },
      // Only one is being done at a time.
      ...others
        .filter(({ state }) => state !== Completed)
        .map(({ code: taskItemCode, state }) => ({
          deviceNo,
          taskItemCode,
          state: state === ReOpen ? Completed : Uncompleted,
        })),
    ];
    this._currentTask = undefined;
    await updateProgress({ jsonParam: rows }).catch(() => undefined);
    await this.loadTasks();
  }

  /** For good, on all devices of the user. */
  async hideHomepageCard() {
    this._newbieTasks = { ...this._newbieTasks, cardHidden: true };
    const row = { deviceNo: stores.userStore.user?.deviceNo, hideCard: true };
    await updateProgress({ jsonParam: [row] }).catch(() => undefined);
  }

  /** Who can collect by code has learned it. Told once a session, whatever becomes of it. */
  async reconcileUseScanPayIfNeeded() {
    const task = this._newbieTasks?.mustSet?.find(({ code }) => code === 'useScanPay');
    const isOpen = stores.commonStore.onlinePay.isOpen;
    if (this.isScanPayReported || !isOpen || !task || isTaskDone(task)) return;
    this.isScanPayReported = true;
    await this.tellLearned(task.code);
  }

  endSession() {
    this._currentTask = undefined;
    this._newbieTasks = undefined;
    this.isCardGone = true;
    this.doneSteps.clear();
    this.isScanPayReported = false;
  }
}
