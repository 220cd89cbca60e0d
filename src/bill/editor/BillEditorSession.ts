import { CommonActions } from '@react-navigation/native';
import { action, makeObservable, observable, runInAction } from 'mobx';
import { Dimensions } from 'react-native';
import { AppAlert } from '../../components/popup/AppAlert';
import { askToLeave } from '../../components/popup/askToLeave';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { isDateMeant } from '../../components/popup/isDateMeant';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { captureSession } from '../../core/loading/captureSession';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { DbSvc } from '../../db/DbSvc';
import { DbSyncCore } from '../../db/DbSyncCore';
import type { GoodsItem } from '../../db/GoodsItem';
import { SmartScannerAddGoodsSvc } from '../../devices/SmartScannerAddGoodsSvc';
import { closePagesAbove } from '../../duo/closePagesAbove';
import { createDuoBillSceneLoadTracker } from '../../duo/createDuoBillSceneLoadTracker';
import { hasUnsavedWork } from '../../duo/DuoContextDraft';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { duoDisplayOf } from '../../duo/useDuoDisplay';
import { frontNavigation } from '../../navigation/frontNavigation';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { findAnswer } from '../../net/findAnswer';
import type { ServerResponse } from '../../net/NetClient';
import type { SavedRecord } from '../../net/SavedRecordSvc';
import { billKind } from '../billKinds';
import { addScannedGoods } from './addScannedGoods';
import { changedBillOf, type EditorType } from './BillEditorStore';
import type { BillModel } from './BillModel';
import { type BillDraft, logDraftError } from './billDraft';
import type { CoreBillEditorStore } from './CoreBillEditorStore';
import { deletedGoods } from './deletedGoods';
import type { PageDraft } from './EntryPages';
import type { LoadedBill } from './LoadedBill';
import { mergeBill } from './mergeBill';
import { type SentBill, takenBack } from './SentBill';
import { isBeingSaved, offerNewBill } from './saveOnce';
import { watchNewDay } from './watchNewDay';

export interface BillEditorParams {
  type?: EditorType;
  /** The bill to change, to take up or to copy. */
  data?: BillModel;
  /** Gives the bill to change as it is by now. */
  readAnew?: () => Promise<BillModel | undefined>;
  /** Whose bill it is going to be. */
  custId?: number;
  /** A bill that was cancelled before anything was paid, to be made once more. */
  takenBack?: LoadedBill;
  onBack?: () => void;
  successBackScreen?: string;
}

/** Without an answer the bill opens with the goods as the device knows them. */
const renewGoods = () =>
  DbSyncCore.syncDataWithTypes(['dres_style', 'dres_shop_sku']).catch(() => undefined);

const ASK_AGAIN_MS = 3000;

type SavedAnswer = ServerResponse<SavedRecord>;

/** The keys of bills whose page couldn't be drawn. They may be the reason, so nobody has to go on with one. */
const undrawn = new Set<string>();

/** There is one bill of a kind, and one editor that has it. */
const openEditors = new Map<object, BillEditorSession>();

export const openEditorOf = (store: object) => openEditors.get(store);

/**
 * A bill's editor from its opening to its closing: drafts, scanners, the ways out, and what became of a
 * save that nobody answered. The bill itself lies in its long-lived store.
 */
export abstract class BillEditorSession<
  Store extends CoreBillEditorStore = CoreBillEditorStore,
  Params extends BillEditorParams = BillEditorParams,
> {
  readonly routeKey: string;
  params: Params;
  readonly scannerSvc = new SmartScannerAddGoodsSvc();
  /** The bill is loaded. */
  isReady = false;
  /** Its goods may open beside it. Not while the next bill is being prepared. */
  duoBillSceneReady = false;

  protected isClosed = false;
  /** End what the editor has started. */
  protected readonly cleanups: (() => void)[] = [];
  protected readonly isSameSession = captureSession();
  private isInitializing = false;
  /** On them something was entered for the bill when the application ended. */
  private pagesToOpen: PageDraft[] = [];
  /** What was to be opened when another bill turned out to be saved. */
  private postponed?: Params = undefined;
  private readonly loads = createDuoBillSceneLoadTracker({
    enabled: isDuoNavigatorCapableAtLaunch,
    onReady: () => this.setSceneReady(true),
    onPending: () => this.setSceneReady(false),
    isCurrent: () => !this.isClosed && this.isReady,
  });

  constructor(
    readonly store: Store,
    readonly navigation: ScreenProps['navigation'],
    route: ScreenProps<Params | undefined>['route'],
  ) {
    this.routeKey = route.key;
    this.params = route.params ?? ({} as Params);
    makeObservable<this, 'setSceneReady'>(this, {
      isReady: observable,
      duoBillSceneReady: observable,
      setSceneReady: action,
    });
  }

  private setSceneReady(isReady: boolean) {
    this.duoBillSceneReady = isReady;
  }

  // --- What a kind of bill adds

  /** The store is this editor's now. False keeps it from opening; the user has been told why. */
  protected begin(): boolean {
    return true;
  }

  /** The store learns what the parameters say. */
  protected followParams(): void {}

  /** Whether the open bill is of the kind that the parameters ask for. */
  protected isSameKind(_params: Params): boolean {
    return true;
  }

  /** What the open bill was for has been settled on another one, or is on the `next`: it isn't gone on with. */
  protected async isDoneElsewhere(_next: Params): Promise<boolean> {
    return false;
  }

  /** Who wanted to begin a bill of this kind is back at the open one. */
  protected goOn(params: Params) {
    this.params = params;
    this.followParams();
  }

  /** Gives an empty bill the shop's defaults, before anything is loaded into it. */
  protected async prepare(): Promise<void> {}

  /** Waits for what a saved bill or a draft is compared with. */
  protected async beforeContent(): Promise<void> {}

  /** Neither a loaded bill nor a draft: a new one, perhaps for somebody. */
  protected async startNewBill(): Promise<void> {}

  /** The bill is in its store. */
  protected loaded(): void {}

  /** Says what has changed for the bill since it was left, and tells whether that was anything. */
  protected async tellChanges(_draft?: BillDraft): Promise<boolean> {
    const names = await deletedGoods(this.store);
    if (names.length) AppAlert.alert(t('goodsDeletedSince', { names: listed(names) }));
    return names.length > 0;
  }

  /** The editor is ready; goods may have been picked before the application ended. */
  protected opened(_isPicking: boolean): void | Promise<void> {}

  private openAgain({ name, params, line }: PageDraft) {
    const { store, navigation } = this;
    const lines = line?.isGift ? store.giftDetails : store.details;
    const item = line && lines.get(line.key);
    if (item) navigation.navigate(name, { ...params, store, item });
    // It lies over the goods, where these are open.
    else if (!line) frontNavigation.navigate(name, { ...params, store });
  }

  /** The user wants every new bill to start with the list of goods. */
  protected get startsWithGoods() {
    return false;
  }

  abstract openGoodsPicker: () => void;

  /** Prepares the bill that follows the one that was saved. */
  billAgainHandler: () => Promise<void> = async () => undefined;

  beginNewBill = () => {
    const { postponed } = this;
    this.postponed = undefined;
    if (postponed && !this.hasContent) {
      this.scannerSvc.betweenCodes(() => this.beginWith(postponed));
      return;
    }
    if (!this.hasContent) this.forgetFormerBill();
    this.loads.begin();
    this.loads.track(this.billAgainHandler());
    this.loads.complete();
  };

  /** Another bill begins with the list of goods, unless one scans them. Beside a bill it is still open. */
  goOnPicking() {
    const { store, hasContent, startsWithGoods } = this;
    const isWanted = !store.scansGoods || startsWithGoods;
    const { isInner } = duoDisplayOf(Dimensions.get('window').width);
    if (isWanted && !hasContent && !isInner) this.openGoodsPicker();
  }

  /** Whatever opens the page anew must not go back to the bill that is done with. */
  forgetFormerBill() {
    const { data, type, custId, readAnew, takenBack, ...params } = this.params;
    this.params = params as Params;
    this.navigation.dispatch((state) => {
      const routes = state.routes.map((route) =>
        route.key === this.routeKey ? { ...route, params } : route,
      );
      return CommonActions.reset({ ...state, routes } as typeof state);
    });
  }

  protected async setDate(date: string) {
    runInAction(() => {
      this.store.date = date;
    });
  }

  /** Asked before a new bill is paid or saved. */
  async isDateMeant() {
    const { store } = this;
    const renewDate = () => this.setDate(DateUtl.dateStr());
    return store.type === 'edit' || isDateMeant(store, store.date, renewDate);
  }

  // --- From opening to closing

  async open() {
    const { store, navigation } = this;
    await this.takeOver();
    if (this.isClosed) return;
    store.lock(this);
    store.renew = this.renew;
    runInAction(() => {
      store.mode = stores.commonStore.goodsSelectionMode;
    });
    const mayOpen = this.begin();
    store.followGoods();
    if (!mayOpen) return;
    const { entryPages } = store;
    entryPages.readCode = this.scannerSvc.read;
    this.scannerSvc.betweenCodes(() => this.loads.track(this.setup()));
    this.loads.complete();
    EventBus.on(EventTypes.BILL_AGAIN, this.beginNewBill);
    EventBus.on(EventTypes.SHOP_DATA_LEFT, this.handOver);
    EventBus.on(EventTypes.SESSION_LEFT, this.handOver);
    EventBus.on(EventTypes.SHOP_DATA_BACK, this.readAnew);
    if (navigation.isFocused()) this.onEditorFocus();
    this.cleanups.push(
      watchNewDay(store, (date) => this.setDate(date)),
      this.watchSent(),
      () => {
        entryPages.readCode = undefined;
      },
      () => EventBus.off(EventTypes.BILL_AGAIN, this.beginNewBill),
      () => EventBus.off(EventTypes.SHOP_DATA_LEFT, this.handOver),
      () => EventBus.off(EventTypes.SESSION_LEFT, this.handOver),
      () => EventBus.off(EventTypes.SHOP_DATA_BACK, this.readAnew),
      () => this.loads.dispose(),
      navigation.addListener('focus', this.onEditorFocus),
      navigation.addListener('blur', this.removeSmartScanObs),
    );
  }

  /** What was left on purpose is gone; `keepsDraft` has it wait for its turn. */
  close(keepsDraft = false) {
    if (this.isClosed) return;
    this.isClosed = true;
    if (openEditors.get(this.store) === this) openEditors.delete(this.store);
    this.removeSmartScanObs();
    for (const cleanup of this.cleanups) cleanup();
    // Nobody waits for the bill any more.
    if (!this.isReady) Toast.dismiss();
    if (!this.store.unlock(this)) return;
    // Who was logged out in the middle of a bill finds it again.
    if (this.isReady && !keepsDraft && this.isSameSession()) this.store.dropDraft();
    this.store.reset();
  }

  /** The page couldn't be drawn, and nobody has left it: the bill waits. */
  breakOff() {
    const { store, isReady } = this;
    if (!this.isClosed && isReady && this.isSameSession()) {
      undrawn.add(store.hashkey);
      store.keepDraft().catch(logDraftError);
    }
    this.close(true);
  }

  /**
   * `navigate` has returned to this editor. Who begins a new bill goes on with one that he has begun; for
   * any other bill, or a customer, the open one waits.
   */
  async reopen(params: Params = {} as Params) {
    await this.scannerSvc.betweenCodes(async () => {
      const isNew = !params.data && !params.custId && !params.takenBack;
      const isBegun = isNew && this.store.type === 'add' && this.isSameKind(params);
      if (isBegun && !(await this.isDoneElsewhere(params))) {
        this.goOn(params);
        return;
      }
      if (!(await this.putOff(params))) await this.store.dropDraft();
      await this.beginWith(params);
    });
  }

  private async beginWith(params: Params) {
    this.params = params;
    runInAction(() => {
      this.isReady = false;
    });
    this.followParams();
    this.store.reset();
    this.loads.begin();
    await this.loads.track(this.setup());
    this.loads.complete();
  }

  /** The other tab, or whoever logs in again, goes on with the bill as it stands here. */
  private handOver = () => {
    if (!this.isReady) return;
    this.store.keepDraft();
    this.store.stopTimer();
  };

  /** The other tab may have finished the bill: it is gone here too then, and the next one is another. */
  private readAnew = async () => {
    const { store } = this;
    if (!this.isReady) return;
    const draft = await store.loadDraftText();
    if (draft === store.writtenDraft) {
      store.startTimer();
      return;
    }
    const { data, type, custId, takenBack, ...params } = this.params;
    closePagesAbove(this.navigation, this.routeKey);
    const isChange = type === 'edit' || type === 'pending';
    await this.beginWith(draft && isChange ? this.params : (params as Params));
  };

  /** Somebody else has changed the saved bill. What was typed here goes over it, and the user looks again. */
  private renew = async () => {
    const data = await this.params.readAnew?.();
    if (!data || this.isClosed) return false;
    await this.store.keepDraft();
    closePagesAbove(this.navigation, this.routeKey);
    await this.beginWith({ ...this.params, data });
    return true;
  };

  /**
   * There is one editor of a kind. One beneath gives way: its bill waits until it is opened again. One
   * that is just leaving the screen is done with.
   */
  private async takeOver() {
    const { navigation, store } = this;
    const former = openEditors.get(store);
    const isFormer = ({ key }: { key: string }) => key === former?.routeKey;
    const isBeneath = navigation.getState().routes.some(isFormer);
    const waits = isBeneath && (await former?.putOff(this.params));
    openEditors.set(store, this as unknown as BillEditorSession);
    if (isBeneath) {
      navigation.dispatch((state) => {
        const routes = state.routes.filter((route) => !isFormer(route));
        return CommonActions.reset({ ...state, routes, index: routes.length - 1 });
      });
    }
    former?.close(waits);
  }

  /** What a new bill was begun for has been made elsewhere. Unless it has goods, it is left like a saved one. */
  leaveIfEmpty() {
    const { store, navigation, routeKey } = this;
    if (store.type !== 'add' || store.sent || store.alreadyAddedOrStashedDetailsCount) return;
    const { routes } = navigation.getState();
    const beneath = routes[routes.findIndex(({ key }) => key === routeKey) - 1];
    if (!beneath) return;
    openEditors.delete(store);
    closePagesAbove(navigation, beneath.key);
  }

  /** The bill is kept for later, if there are goods on it. Tells whether it waits on this device. */
  private async putOff(next: Params) {
    const { store, isReady } = this;
    if (!isReady || !(store.sent || store.alreadyAddedOrStashedDetailsCount)) return false;
    if (await this.isDoneElsewhere(next)) return false;
    if (this.isExchangedFor(next) && (await this.suspend())) return false;
    await store.keepDraft();
    return true;
  }

  /**
   * Whoever opens another bill, such as one that was put aside or a receipt of which goods come back, serves two customers:
   * this one waits with those that were put aside, not for the next sale.
   */
  private isExchangedFor({ data, type = 'add', takenBack }: BillEditorParams) {
    const { store } = this;
    const { historyStore } = billKind(store.billType);
    if (!historyStore || !(data || takenBack) || store.type === 'edit') return false;
    if (store.sent || store.isFilling) return false;
    const next = data && changedBillOf(data, type);
    return !next || next !== store.changedBill;
  }

  /** Without an answer the device keeps the bill. */
  protected async suspend() {
    try {
      await this.store.suspend();
    } catch (error) {
      logDraftError(error);
      return false;
    }
    Toast.success(t('openBillSuspended'));
    return true;
  }

  protected get hasContent() {
    return this.store.hasContent;
  }

  // --- Loading the bill

  async setup() {
    await this.prepare();
    if (!this.isClosed) await this.loadBill();
  }

  private async loadBill() {
    const { store, params } = this;
    const { data, type = 'add' } = params;
    this.isInitializing = true;
    let isPicking = false;
    let isTakenUp = false;
    let draft: BillDraft | undefined;
    try {
      // Right after the start the shop's goods may not be at hand yet.
      await DbSvc.getInstance().init();
      // Saved here, it would take the goods and the money from this shop.
      if (type === 'edit' && data?.main.shopId && data.main.shopId !== stores.commonStore.shopId) {
        throw new Error(t('pleaseSwitchShopToControl'));
      }
      draft = (await this.findSaved()) ?? (await this.findDraft());
      isTakenUp = type !== 'edit' && (Boolean(draft) || type === 'pending');
      if (draft || data) await this.beforeContent();
      if (isTakenUp) await withLoading(renewGoods);
      if (this.isClosed) return;
      if (draft) isPicking = await this.goOnWith(draft);
      else await store.loadEditor(data, type);
      // Whoever goes on with a bill of nobody means it for him from whose page he came.
      const isForNobody = this.params.custId && !store.customer && !store.sent;
      if (!data && (!this.hasContent || isForNobody)) await this.startNewBill();
      this.loaded();
    } catch (error) {
      if (this.isClosed) return;
      showError(error);
      // What was half loaded must not be saved in the place of the whole bill.
      store.reset();
      if (data) {
        this.isInitializing = false;
        this.navigation.goBack();
        return;
      }
      this.billAgainHandler();
    } finally {
      this.isInitializing = false;
    }
    if (this.isClosed) return;
    runInAction(() => {
      this.isReady = true;
    });
    if (await this.goOnWhenSaved()) return;
    const isTold = (isTakenUp && (await this.tellChanges(draft))) || draft?.isTold;
    // It would cover what the user is reading.
    if (draft && !isTold) Toast.show(t('draftRestored'));
    await this.opened(isPicking);
    for (const page of this.pagesToOpen.splice(0)) this.openAgain(page);
  }

  /**
   * Another bill that reached the server though nobody heard of it. It comes before what is opened: it
   * would be made again. One that was suspended has left its list, so it comes too while nobody can tell.
   */
  private async findSaved(): Promise<BillDraft | undefined> {
    const { params } = this;
    const { data, type = 'add', custId, readAnew, takenBack, ...rest } = params;
    this.postponed = undefined;
    for (const draft of await this.store.loadSentDrafts()) {
      const { hashKey, originData, formCacheData } = draft;
      const isOpened = type !== 'add' && data?.main.id === originData?.main.id;
      if (isOpened || undrawn.has(String(hashKey))) continue;
      const { pendId, draftNotes } = formCacheData ?? {};
      const isThere = await withLoading(() => findAnswer(draftNotes?.sent as SentBill)).then(
        (answer) => answer && !answer.data.isEnded,
        () => pendId,
      );
      if (!isThere) continue;
      this.postponed = params;
      this.params = rest as Params;
      return draft;
    }
    return undefined;
  }

  /** What the user left unfinished of the bill that he opens now. */
  private async findDraft(): Promise<BillDraft | undefined> {
    const { store, params } = this;
    const { data, type = 'add', custId, takenBack } = params;
    if (takenBack) return { formCacheData: takenBack, stashData: {} };
    const changedBill = data && changedBillOf(data, type);
    if (data && !changedBill) return undefined;
    const drafts = await store.loadDrafts(changedBill);
    if (data) return drafts[0] && this.applyTo(data, drafts[0]);
    const isHis = ({ formCacheData }: BillDraft) => formCacheData?.main.compId === custId;
    const hasGoods = ({ formCacheData }: BillDraft) => formCacheData?.details?.length;
    const draft = custId ? (drafts.find(isHis) ?? drafts.find(hasGoods)) : drafts[0];
    // Whoever begins a bill for somebody means neither a saved one nor that of another customer.
    const isDrawn = !undrawn.has(String(draft?.hashKey));
    const isMeant = !draft || (isDrawn && !draft.question && (!custId || isHis(draft)));
    return isMeant || (await this.isToBeFinished(draft)) ? draft : undefined;
  }

  /** The bill may have been changed elsewhere since its changes were begun here. */
  private async applyTo(bill: BillModel, draft: BillDraft) {
    const { formCacheData: form, originData } = draft;
    const changes = { ...draft, originData: bill };
    const { ver, billNo } = bill.main;
    if (!form || form.draftNotes?.sent || (form.pendVer ?? form.main.ver) === ver) return changes;
    const merged = mergeBill(originData as BillModel, form as LoadedBill, bill);
    const parts = listed(merged.parts);
    if (!merged.isClash) {
      AppAlert.alert(parts ? t('partsChangedMeanwhile', { parts }) : t('changedMeanwhile'));
      return { ...changes, formCacheData: merged.form, isTold: true };
    }
    const mayReplace = await asyncConfirmAlert({
      message: [t('billChangedElsewhere', { billNo }), parts].join('\n'),
      confirmBtnTxt: t('continue'),
      cancelBtnTxt: t('dropMyChanges'),
      showCancelBtn: true,
    });
    return mayReplace ? { ...changes, formCacheData: merged.form } : undefined;
  }

  private async isToBeFinished({ formCacheData, question }: BillDraft) {
    const { compId, totalNum: num = 0 } = formCacheData?.main ?? {};
    const party = compId ? await this.store.findParty(compId) : undefined;
    const name = party?.name || t('withoutCustomer');
    return asyncConfirmAlert({
      message: question ?? t('billOfPartyFound', { name, num }),
      confirmBtnTxt: t('continue'),
      cancelBtnTxt: t('beginNewBill'),
      showCancelBtn: true,
    });
  }

  private async goOnWith(draft: BillDraft) {
    const { store } = this;
    const { formCacheData, emptyForm = { main: {} }, stashData, originData } = draft;
    const { unconfirmedSPUDetails, unconfimedGiftSPUDetails, pages = [] } = stashData;
    await store.loadDraft((formCacheData ?? emptyForm) as LoadedBill, originData as BillModel);
    runInAction(() => {
      store.isResumed = !this.params.takenBack;
    });
    store.restorePicked(unconfirmedSPUDetails, unconfimedGiftSPUDetails);
    const picked = Object.keys({ ...unconfirmedSPUDetails, ...unconfimedGiftSPUDetails });
    await store.renewGoods({ spuIds: picked });
    const grids = pages.filter(({ line }) => !line);
    // A grid would open over the line that is edited beside it.
    this.pagesToOpen = [...grids, ...pages.filter(({ line }) => line)];
    return Boolean(unconfirmedSPUDetails || unconfimedGiftSPUDetails || grids.length);
  }

  // --- Payment

  protected get paymentScreen() {
    return 'BillPayingScreen';
  }

  openPayment(): void | Promise<void> {
    const { store, navigation, params } = this;
    // The user may have left meanwhile.
    if (!navigation.isFocused()) return;
    navigation.navigate(this.paymentScreen, {
      store,
      type: store.billType,
      ...(isDuoNavigatorCapableAtLaunch && { duoBillEditorRouteKey: this.routeKey }),
      isOrder: store.isOrder,
      subtype: store.subtype(),
      onBack: params.onBack,
      successBackScreen: params.successBackScreen,
      ...NavigationUtl.put(navigation),
      owners: store.staffs.slice(),
    });
  }

  /**
   * A bill whose last save nobody answered may be on the server. Then the user goes on from there: the
   * payment page leads to the end of the bill. Answers whether it was so.
   */
  async goOnWhenSaved() {
    const { sent } = this.store;
    const answer = sent && (await withLoading(() => findAnswer(sent)).catch(() => undefined));
    return Boolean(answer) && this.goOnFrom(answer as SavedAnswer);
  }

  private async goOnFrom(answer: SavedAnswer) {
    const { store, navigation, routeKey } = this;
    if (answer.data.isEnded) {
      await offerNewBill(store, takenBack(answer));
      return false;
    }
    // The next customer's goods, which may be picked there, have no place on this bill.
    if (!navigation.isFocused()) closePagesAbove(navigation, routeKey);
    await this.openPayment();
    return true;
  }

  /** A save can arrive long after its page has gone, or be heard of once the network returns: until then it is asked for. */
  private watchSent() {
    const { store, navigation, routeKey } = this;
    let isAsking = false;
    // What is half typed above is finished first.
    const isInUse = ({ key, name }: { key: string; name: string }) =>
      name === this.paymentScreen || hasUnsavedWork(key);
    const isLeft = () => {
      const { routes } = navigation.getState();
      const above = routes.slice(routes.findIndex(({ key }) => key === routeKey) + 1);
      const isOpen = this.isReady && !this.isClosed && !this.isInitializing;
      return isOpen && !isBeingSaved(store) && !above.some(isInUse);
    };
    const ask = async () => {
      const { sent } = store;
      if (!sent || isAsking || !isLeft()) return;
      isAsking = true;
      const answer = await findAnswer(sent).catch(() => undefined);
      if (answer && store.sent === sent && isLeft()) await this.goOnFrom(answer).catch(showError);
      isAsking = false;
    };
    const timer = setInterval(ask, ASK_AGAIN_MS);
    return () => clearInterval(timer);
  }

  // --- Scanners

  onEditorFocus = () => this.addSmartScanObserver();

  addSmartScanObserver() {
    const add = async (goodsItem: GoodsItem) => {
      this.checkScanning();
      await this.addScanned(goodsItem);
    };
    const takeOther = async (code: string) => {
      this.checkScanning();
      return this.takeOtherCode(code);
    };
    this.scannerSvc.start(add, this.routeKey, takeOther);
  }

  private checkScanning() {
    // The bill for which the code was read has gone.
    if (this.isClosed) throw new Error();
    if (isBeingSaved(this.store)) throw new Error(t('scanAfterSave'));
  }

  protected addScanned(goodsItem: GoodsItem): Promise<void> {
    return addScannedGoods(this.store, goodsItem, 'add', 'scanner');
  }

  /** A code that no goods have; tells whether the bill knows what it is. */
  protected async takeOtherCode(_code: string) {
    return false;
  }

  removeSmartScanObs = () => this.scannerSvc.stop();

  // --- The way out, for `useUnsavedWork`

  get hasUnsavedWork() {
    const isOpen = openEditors.get(this.store) === (this as unknown as BillEditorSession);
    const { sent, isUnchanged } = this.store;
    // What went out without an answer may be saved: only its draft can tell, whatever is on the bill.
    const isChanged = Boolean(sent) || (this.hasContent && !isUnchanged);
    return isOpen && (this.isInitializing || isChanged);
  }

  /** Asked before the page closes, whatever would close it. */
  mayLeave = async (isAgreed = false) => {
    if (this.isInitializing) return false;
    await PopupHost.hide();
    const { hashkey } = this.store;
    // He goes on with the payment, or with a new bill.
    if ((await this.goOnWhenSaved()) || this.store.hashkey !== hashkey) return false;
    if (isAgreed && !this.store.sent) return true;
    return askToLeave(
      { belongsTo: 'page', askedWhile: () => this.hasUnsavedWork },
      this.store.sent ? t('leaveUnclearBill') : undefined,
    );
  };
}
