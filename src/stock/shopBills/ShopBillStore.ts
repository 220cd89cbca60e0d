import { action, makeObservable } from 'mobx';
import { CoreBillEditorStore } from '../../bill/editor/CoreBillEditorStore';
import type { LoadedBill } from '../../bill/editor/LoadedBill';
import type { SaleForm, SaleFormMain } from '../../bill/saleForm';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';

/** The shop at the other end; one of another business in the chain names that too. */
export interface OtherShop {
  id: number;
  name: string;
  unitId?: number;
}

/** Its form names the shop at the other end. */
export interface ShopBillForm extends SaleForm {
  main: SaleFormMain & { otherShop?: OtherShop; otherShopId?: number };
}

/** A bill between two shops: goods that one sends, or asks for. Nobody pays for it. */
export abstract class ShopBillStore extends CoreBillEditorStore {
  readonly priceType = 'purchase';

  constructor() {
    super();
    makeObservable(this, { setShop: action });
  }

  abstract get title(): string;

  /** Whether lines and sums have amounts. */
  get enableShowPrice() {
    return false;
  }

  /** The shops that can be chosen. */
  async otherShops(): Promise<OtherShop[]> {
    const { shops, shopId } = stores.commonStore;
    return shops
      .filter(({ id }) => Number(id) !== shopId)
      .map(({ id, name }) => ({ id: Number(id), name: String(name) }));
  }

  setShop(shop?: OtherShop) {
    this.shop = shop;
  }

  /** A copy is for nobody yet. */
  protected override takeOverParts(bill: LoadedBill, isSameBill: boolean) {
    super.takeOverParts(bill, isSameBill);
    if (isSameBill) this.shop = (bill.main as ShopBillForm['main']).otherShop;
  }

  /** A line without pieces says nothing. */
  protected filledLines({ details }: ShopBillForm) {
    return details.filter(({ num }) => num > 0);
  }

  override formData() {
    const form = super.formData();
    const { shop } = this;
    return { ...form, main: { ...form.main, otherShop: shop, otherShopId: shop?.id } };
  }

  override get enableNegativeGoods() {
    return false;
  }

  /** What keeps the bill from being saved. */
  refusal(): string | undefined {
    if (!this.shop?.id) return t('noReceivingShop');
    return this.totalNum > 0 ? undefined : t('nonBillCantSave');
  }

  override reset() {
    super.reset();
    this.shop = undefined;
  }
}
