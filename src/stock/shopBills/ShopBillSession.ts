import type { BillDetailItem } from '../../bill/editor/BillDetailItem';
import { type BillEditorParams, BillEditorSession } from '../../bill/editor/BillEditorSession';
import type { SPUItem } from '../../bill/editor/SPUItem';
import { endEntries } from '../../bill/editorPage/endEntries';
import { saveWithoutPayment } from '../../bill/editorPage/saveWithoutPayment';
import { takePickedGoods } from '../../bill/editorPage/takePickedGoods';
import type { PaidOff } from '../../bill/paying/settle/settleBill';
import { watchStock } from '../../bill/sale/screen/missingStock';
import { AppAlert } from '../../components/popup/AppAlert';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ShopBillStore } from './ShopBillStore';

/** The editor of a bill between two shops. */
export abstract class ShopBillSession<
  Store extends ShopBillStore = ShopBillStore,
  Params extends BillEditorParams = BillEditorParams,
> extends BillEditorSession<Store, Params> {
  /** The right to open it as it is opened. */
  protected abstract get right(): string;

  protected abstract readonly routeName: string;

  /** Shows what was saved. */
  protected abstract showSuccess(saved: PaidOff, mayMoveOn: () => boolean): unknown;

  protected override begin() {
    this.followParams();
    this.cleanups.push(watchStock(this.store));
    if (PermissionSvc.hasPermission(this.right)) return true;
    const buttons = [{ text: t('confirm'), onPress: () => this.navigation.goBack() }];
    AppAlert.alert(t('reminder'), PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE, buttons);
    return false;
  }

  protected override opened(isPicking: boolean) {
    if (isPicking) this.openGoodsPicker();
  }

  private get goodsParams() {
    const { store } = this;
    const { billType, enableShowPrice, isOrder: isMoveGoods } = store;
    return { store, priceType: enableShowPrice ? 'transfers' : 'none', billType, isMoveGoods };
  }

  openLine = (item: BillDetailItem) => {
    const { goodsPriceType } = this.store;
    this.navigation.navigate('BillDetailEditor', { ...this.goodsParams, item, goodsPriceType });
  };

  openStyle = ({ goodsItem }: SPUItem) => {
    const { store, navigation } = this;
    const item = store.newStyle(goodsItem);
    if (goodsItem.priceBySku) {
      navigation.navigate('DiffPriceGroupGoodsSelScreen', { store, SPUItem: item });
    } else {
      navigation.navigate('GroupGoodsSelectionScreen', { ...this.goodsParams, item });
    }
  };

  confirmBill = async () => {
    await endEntries(this);
    if (!(await takePickedGoods(this.store)) || !this.navigation.isFocused()) return;
    const refusal = this.store.refusal();
    if (refusal) AppAlert.alert(t('hint'), refusal);
    else if (await this.isDateMeant()) await this.openPayment();
  };

  /** Nobody pays for it, so it is saved at once. */
  override async openPayment() {
    const { store, navigation, routeKey } = this;
    const route = { key: routeKey, name: this.routeName };
    const saved = await saveWithoutPayment({ store, navigation, route });
    if (saved) await this.showSuccess(saved.answer, saved.mayMoveOn);
  }
}
