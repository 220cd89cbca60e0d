import { BillRecordType } from '../bill/BillRecordType';
import { BillSubType } from '../bill/BillSubType';
import { BillType } from '../bill/BillType';
import { addScannedGoods } from '../bill/editor/addScannedGoods';
import { type BillEditorParams, BillEditorSession } from '../bill/editor/BillEditorSession';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { onMoneyMoved } from '../core/events/onMoneyMoved';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { customerProviderLookup } from '../customer/customerProviderLookup';
import { DbSyncSvc } from '../db/DbSyncSvc';
import type { GoodsItem } from '../db/GoodsItem';
import type { ScreenProps } from '../navigation/ScreenProps';
import type { PurchaseEditorStore } from './PurchaseEditorStore';
import { isPaidHere, saveUnpaid } from './saveUnpaid';
import { showPurchaseVideo } from './showPurchaseVideo';

export interface PurchaseEditorParams extends BillEditorParams {
  /** An order or a return to any supplier is made instead of a purchase. */
  billSubType?: BillSubType;
  /** Goods go back to the wholesaler to whom the shop is linked. */
  isWr?: boolean;
  /** The goods of which more is wanted: its colours and sizes are offered first. */
  pickGoodsId?: number;
}

/** What purchases are priced by. Another person at this device may not have been given it. */
const PRICED_TABLES = ['dres_style', 'dres_shop_sku', 'sc_org_supp'];

/** The editor of a purchase, an order or a return to a supplier. */
export class PurchaseEditorSession extends BillEditorSession<
  PurchaseEditorStore,
  PurchaseEditorParams
> {
  constructor(
    navigation: ScreenProps['navigation'],
    route: ScreenProps<PurchaseEditorParams | undefined>['route'],
  ) {
    super(stores.purchaseEditorStore, navigation, route);
  }

  protected override begin() {
    this.followParams();
    this.cleanups.push(onMoneyMoved(() => this.store.loadBalance().catch(() => undefined)));
    const { isOrder } = this.store;
    const isEdit = this.params.type === 'edit';
    const { purchase, purchaseOrder } = Features;
    const mayAdd = isOrder ? purchaseOrder.add : purchase.add;
    const mayEdit = isOrder ? purchaseOrder.edit : purchase.update;
    if (PermissionSvc.hasPermission(isEdit ? mayEdit : mayAdd)) return true;
    const buttons = [{ text: t('confirm'), onPress: () => this.navigation.goBack() }];
    AppAlert.alert(t('reminder'), PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE, buttons);
    return false;
  }

  protected override followParams() {
    const { billSubType, type, data, isWr } = this.params;
    // What was put aside, or is changed, still goes back, and to the same wholesaler.
    const former = type === 'pending' || type === 'edit' ? data : undefined;
    const lines = former?.details ?? [];
    this.store.setKind({
      isOrder: billSubType === BillSubType.PURCHASE_ORDER,
      isWr: isWr || former?.main.srcType === BillRecordType.WrReturn,
      isNewReturn: billSubType === BillSubType.PURCHASE_RETURN,
      isFormerReturn: lines.length > 0 && lines.every(({ num }) => Number(num) < 0),
    });
  }

  /** Which bill begins with these parameters. */
  private get kindParams(): PurchaseEditorParams {
    const { isWr, isOrder, disablePositiveGoods } = this.store;
    if (isWr) return { isWr };
    if (isOrder) return { billSubType: BillSubType.PURCHASE_ORDER };
    return disablePositiveGoods ? { billSubType: BillSubType.PURCHASE_RETURN } : {};
  }

  protected override isSameKind({ billSubType, isWr }: PurchaseEditorParams) {
    const { kindParams } = this;
    return billSubType === kindParams.billSubType && Boolean(isWr) === Boolean(kindParams.isWr);
  }

  protected override goOn(params: PurchaseEditorParams) {
    super.goOn(params);
    if (params.pickGoodsId) this.pick({ id: [params.pickGoodsId] });
  }

  /** What follows a return that was taken up, or changed, is one as well. */
  override forgetFormerBill() {
    const { pickGoodsId: _picked, ...params } = this.params;
    this.params = { ...params, ...this.kindParams };
    super.forgetFormerBill();
  }

  protected override async prepare() {
    await withLoading(() =>
      Promise.all([this.store.loadAutoMatchSuppConfig(), DbSyncSvc.execTasks(PRICED_TABLES, true)]),
    );
  }

  protected override async startNewBill() {
    const { custId } = this.params;
    if (!custId) return;
    const supplier = await customerProviderLookup.fetchProviderItem(custId);
    if (supplier.id) this.store.setSupplier({ ...supplier });
  }

  protected override opened(isPicking: boolean) {
    const { pickGoodsId } = this.params;
    if (pickGoodsId) this.pick({ id: [pickGoodsId] });
    else if (isPicking) this.openGoodsPicker();
    else showPurchaseVideo(() => this.navigation.isFocused()).catch(() => undefined);
  }

  override openPayment() {
    const { store, navigation, params, routeKey } = this;
    if (isPaidHere(store)) return super.openPayment();
    const route = { key: routeKey, name: 'PurchaseBillEditor' };
    const { onBack, successBackScreen } = params;
    return saveUnpaid({ store, navigation, route, onBack, successBackScreen });
  }

  /** The lines of a purchase that the wholesaler made are as he says. */
  get isReadOnly() {
    const { type, originData } = this.store;
    return type === 'edit' && originData?.main.srcType === BillRecordType.AgentBill;
  }

  mayChangeGoods() {
    if (this.isReadOnly) Toast.show(t('sentGoodsStay'));
    return !this.isReadOnly;
  }

  /** A return to the wholesaler needs to know who he is. */
  mayAddGoods() {
    const { isWr, customer } = this.store;
    const mayAdd = !isWr || Boolean(customer);
    if (!mayAdd) Toast.show(t('pleaseSelProviderFirst'));
    return mayAdd;
  }

  openGoodsPicker = () => this.pick();

  private pick(extraQueryData?: { id: number[] }) {
    if (!this.mayAddGoods()) return;
    const { isWr } = this.store;
    const billType = BillType.PURCHASE;
    this.navigation.navigate('GoodsAddScreenV2', { billType, isWr, extraQueryData });
  }

  protected override addScanned(goodsItem: GoodsItem) {
    const kind = this.store.disablePositiveGoods ? 'reduction' : 'add';
    return addScannedGoods(this.store, goodsItem, kind, 'scanner');
  }
}
