import { makeObservable, observable, reaction, runInAction, when } from 'mobx';
import { BillType } from '../../bill/BillType';
import { addScannedGoods } from '../../bill/editor/addScannedGoods';
import type { BillDetailItem } from '../../bill/editor/BillDetailItem';
import { type BillEditorParams, BillEditorSession } from '../../bill/editor/BillEditorSession';
import { saveOnce } from '../../bill/editor/saveOnce';
import { endEntries } from '../../bill/editorPage/endEntries';
import { takePickedGoods } from '../../bill/editorPage/takePickedGoods';
import { leaveSettledBill } from '../../bill/paying/leaveSettledBill';
import { settleDirectly } from '../../bill/paying/settle/settleDirectly';
import { AppAlert } from '../../components/popup/AppAlert';
import { withLoading } from '../../components/popup/withLoading';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { ScanBillAdaptor } from '../../devices/ScanBillAdaptor';
import type { StockChange } from '../../goods/editor/stock/GoodsStock';
import { KZMessageType } from '../../message/KZMessageType';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CheckBillEditorStore, CountedPlan } from './CheckBillEditorStore';

export interface CheckEditorParams extends BillEditorParams {
  plan?: CountedPlan;
  /** Were scanned on the plan's page, and are taken out once they are counted. */
  codes?: string[];
}

const MOST_NAMED = 8;

type Answer = [text: TextKey, decide: () => void];

/** Asks what some counts mean; whoever cancels goes on counting. */
function askOf(
  lines: (readonly [BillDetailItem, figure: number | string])[],
  question: TextKey,
  answers: Answer[],
) {
  if (!lines.length) return Promise.resolve(true);
  const named = lines.slice(0, MOST_NAMED).map(([{ goodsItem }, figure]) => {
    const { code, colorName, sizeName } = goodsItem;
    return captioned([code, colorName, sizeName].filter(Boolean).join(' '), figure);
  });
  return new Promise<boolean>((resolve) => {
    const stop = () => resolve(false);
    const buttons = answers.map(([text, decide]) => ({
      text: t(text),
      onPress: () => {
        decide();
        resolve(true);
      },
    }));
    const message = [t(question), ...named].join('\n');
    AppAlert.alert(t('hint'), message, [{ text: t('cancel'), onPress: stop }, ...buttons], {
      onSuppressed: stop,
    });
  });
}

/** The editor in which somebody counts goods for a plan. */
export class CheckEditorSession extends BillEditorSession<CheckBillEditorStore, CheckEditorParams> {
  /** Whether the plan's counted goods are known, or can't be had: the picker beside asks only once. */
  knowsChecked = false;
  private isSaving = false;
  private plan?: CountedPlan = undefined;

  constructor(
    navigation: ScreenProps['navigation'],
    route: ScreenProps<CheckEditorParams | undefined>['route'],
  ) {
    super(stores.checkEditorStore, navigation, route);
    makeObservable(this, { knowsChecked: observable });
  }

  /** A plan that has ended since may have given way to another one. */
  protected override followParams() {
    const { plan } = this.params;
    if (plan && plan !== this.plan) this.store.openPlan(plan);
    this.plan = plan;
  }

  protected override isSameKind({ plan }: CheckEditorParams) {
    return !plan || plan.id === this.store.planId;
  }

  protected override begin() {
    const { store } = this;
    this.followParams();
    if (!PermissionSvc.hasPermission(Features.check.add) || !store.planId) {
      const message = store.planId
        ? PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE
        : t('checkWithoutPlan');
      const buttons = [{ text: t('confirm'), onPress: () => this.navigation.goBack() }];
      AppAlert.alert(t('reminder'), message, buttons);
      return false;
    }
    const renewStock = (event?: StockChange) => store.renewStock(event?.spuId);
    EventBus.on(EventTypes.REFRESH_GOODS_INV, renewStock);
    // Something was sold at another till.
    const sold = pushMessageCenter.addObserver(
      () => store.renewStock(),
      KZMessageType.KZMessageQuilloIndexUpdate,
    );
    // Others count under the same plan.
    const pushed = pushMessageCenter.addObserver(
      this.loadChecked,
      KZMessageType.KZMessageCheckPlanUpdate,
    );
    this.cleanups.push(
      () => EventBus.off(EventTypes.REFRESH_GOODS_INV, renewStock),
      () => pushMessageCenter.removeObserver(pushed),
      () => pushMessageCenter.removeObserver(sold),
      reaction(
        () => [...store.SPUDetails.keys()].join(),
        () => store.loadStock(),
      ),
    );
    return true;
  }

  protected override async prepare() {
    this.loadChecked();
  }

  /** The picker can leave out what the plan's bills have counted; it serves without that. */
  private loadChecked = async () => {
    await this.store.loadCheckedBill().catch(() => undefined);
    runInAction(() => {
      this.knowsChecked = true;
    });
  };

  protected override goOn(params: CheckEditorParams) {
    super.goOn(params);
    this.readFirst();
  }

  private readFirst() {
    for (const code of this.params.codes?.splice(0) ?? []) this.scannerSvc.read(code);
  }

  protected override async opened(isPicking: boolean) {
    this.readFirst();
    if (!isPicking) return;
    await when(() => this.knowsChecked);
    if (this.navigation.isFocused()) this.openGoodsPicker();
  }

  override billAgainHandler = () => this.loadChecked();

  openGoodsPicker = () => {
    const { scope, checkedBillSpuDetails } = this.store;
    this.navigation.navigate('GoodsAddScreenV2', {
      billType: BillType.CHECK,
      extraQueryData: {
        classId: scope.classIds,
        suppId: scope.suppIds,
        brandId: scope.brandIds,
        season: scope.seasonIds,
        filterSpuItems: checkedBillSpuDetails?.slice(),
      },
    });
  };

  scan = () => {
    const adaptor = new ScanBillAdaptor(this.store);
    adaptor.setResultCb(async (goodsItem) => {
      await addScannedGoods(this.store, goodsItem, 'add', 'camera_scan');
      return true;
    });
    return ScanSvc.shared().scan(adaptor);
  };

  /** The same goods may lie in two places, or be counted anew. */
  private async knowsOthers() {
    const { store } = this;
    // Where it can't be read, the count is as good as any.
    const found = await withLoading(() => store.findCountedElsewhere()).catch(() => []);
    return askOf(found, 'countedElsewhere', [
      ['countAnew', () => store.countElsewhere(found, false)],
      ['addToCount', () => store.countElsewhere(found, true)],
    ]);
  }

  /** A saved number may have been wrong then, or the pieces were counted once more. */
  private knowsWhen() {
    const { store } = this;
    const lines = store.findUnclear();
    const changes = lines.map((line) => [line, `${line.originData?.num} → ${line.num}`] as const);
    return askOf(changes, 'countChangedSince', [
      ['countedJustNow', () => store.decideChanged(lines, false)],
      ['wasWrongThen', () => store.decideChanged(lines, true)],
    ]);
  }

  /** Saves the count, once however often it is pressed, and leads on to its success page. */
  save = async () => {
    if (this.isSaving) return;
    this.isSaving = true;
    try {
      const { store } = this;
      await endEntries(this);
      if (!(await takePickedGoods(store))) return;
      // The result compares the count with it.
      await withLoading(() => store.loadStock());
      // The user may have left meanwhile, or been logged out.
      if (!this.navigation.isFocused()) return;
      if (!store.details.size) AppAlert.alert(t('goodsNotNull'));
      else if ((await this.knowsWhen()) && (await this.knowsOthers())) await this.openPayment();
    } finally {
      this.isSaving = false;
    }
  };

  /** Nobody pays for a count: what others pay, it saves. */
  override async openPayment() {
    const { store, navigation, routeKey: key } = this;
    const params = { type: BillType.CHECK, successBackScreen: 'CheckPlanDetailScreen' };
    const page = { navigation, route: { key, name: 'CheckBillEditor', params } };
    const saved = await saveOnce({ ...page, store }, () =>
      settleDirectly({ store, billType: BillType.CHECK, onSaved: () => undefined }),
    );
    if (saved) await leaveSettledBill(saved.answer, page, saved.mayMoveOn);
  }
}
