import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { DateUtl } from '../../core/numbers/DateUtl';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
import { captioned as withCaption } from '../../core/texts/punctuation';
import { inUnits } from '../../core/texts/unitText';
import type { GoodsItem } from '../../db/GoodsItem';
import type { BuyBill, BuyLine } from '../../goods/GoodsApi';
import type { ServerResponse } from '../../net/NetClient';
import type { Rows } from '../../net/operation';

export interface ShopChoice {
  id: number;
  name: string;
}

/** An earlier bill that opens into its lines. */
export interface BuyRecord extends BuyBill {
  isExpand: boolean;
  details: BuyLine[];
}

const recordOf = (bill: BuyBill): BuyRecord =>
  observable({ ...bill, isExpand: false, details: [] }, {}, { deep: false });

export const ALL_SHOPS = -1;

export const captioned = (caption: TextKey, value?: string | number) =>
  withCaption(t(caption), value, ':');

/** The earlier bills of one style with the customer or supplier of a bill. */
export abstract class GoodBuyRecordsBaseStore extends ListBaseStore<BuyRecord> {
  visible = false;
  goodItem?: Pick<GoodsItem, 'tenantSpuId' | 'name'> = undefined;
  compId = 0;
  shopList: ShopChoice[] = [];
  isShowSelectShop = false;
  protected shopId = ALL_SHOPS;

  constructor() {
    super();
    this.pageSize = 10;
    makeObservable<GoodBuyRecordsBaseStore, 'shopId'>(this, {
      visible: observable,
      goodItem: observableRef,
      shopList: observableRef,
      isShowSelectShop: observable,
      shopId: observable,
      sections: computed,
      currentShopItem: computed,
      setGoodItem: action,
      setCompId: action,
      setVisible: action,
      setIsShowSelectShop: action,
      selectedShop: action,
    });
  }

  /** Where or with whom the bill was made. */
  protected abstract placeOf(record: BuyRecord): string;
  protected abstract requestBills(params: ListParams): Promise<ServerResponse<Rows<BuyBill>>>;
  protected abstract requestLines(record: BuyRecord): Promise<ServerResponse<Rows<BuyLine>>>;

  /** The bills by day. */
  get sections() {
    const days = new Map<string, BuyRecord[]>();
    for (const record of this.dataSource) {
      days.set(record.proDate, [...(days.get(record.proDate) ?? []), record]);
    }
    return Array.from(days, ([day, data]) => ({ title: DateUtl.dateText(day), data }));
  }

  get currentShopItem() {
    return this.shopList.find(({ id }) => id === this.shopId);
  }

  setCompId(id: number) {
    if (id !== this.compId) this.rowsByKey.clear();
    this.compId = id;
  }

  setGoodItem(item: GoodBuyRecordsBaseStore['goodItem']) {
    if (item?.tenantSpuId !== this.goodItem?.tenantSpuId) this.rowsByKey.clear();
    this.goodItem = item;
  }

  setVisible(isShown: boolean) {
    this.visible = isShown;
    this.isShowSelectShop = false;
  }

  setIsShowSelectShop(isShown: boolean) {
    this.isShowSelectShop = isShown;
  }

  selectedShop(id: number) {
    this.shopId = id;
  }

  /** Customers that are kept apart by shop have no records in others. */
  getShopHidden() {
    return Boolean(stores.commonStore.clientSearchDiffbyShop);
  }

  getShopDesc(): string {
    return t('shop');
  }

  async loadShopList() {}

  override formData(): ListParams {
    const { compId, goodItem } = this;
    const jsonParam = { compId, tenantSpuId: goodItem?.tenantSpuId ?? 0 };
    return { ...super.formData(), jsonParam };
  }

  async executeRequest(params: ListParams) {
    const { data } = await this.requestBills(params);
    return { data: { ...data, rows: data.rows?.map(recordOf) } };
  }

  /** The lines of a bill are loaded when they are first wanted. */
  async updateItem(record: BuyRecord, isExpand: boolean) {
    runInAction(() => {
      record.isExpand = isExpand;
    });
    if (isExpand && !record.details.length) await this.loadDetails(record);
  }

  async loadDetails(record: BuyRecord) {
    const { data } = await this.requestLines(record);
    runInAction(() => {
      record.details = data?.rows ?? [];
    });
  }

  /** The texts of a bill, a caption before each. */
  getTextItems(record: BuyRecord) {
    const { price, totalNum, mainDiscount, proDate, ownerId, vxCaption, rem } = record;
    const { priceScale } = stores.commonStore;
    const unitPrice =
      this.showsPrices && price ? shortFigure(NumberUtl.toFixed(price, priceScale)) : undefined;
    return [
      captioned('unitPrice', unitPrice),
      captioned('num', totalNum),
      captioned('discount', this.showsDiscount ? shortFigure(mainDiscount ?? '') : undefined),
      this.placeOf(record),
      captioned('date', DateUtl.dateText(proDate)),
      ...(ownerId ? [captioned('operator', vxCaption?.ownerId)] : []),
      ...(rem ? [captioned('remark', rem)] : []),
    ];
  }

  /** "2件*99元=198元" */
  getSkuPriceDesc({ num, realPrice, money, vxCaption }: BuyLine) {
    const pieces = inUnits(num, vxCaption?.unit || stores.goodPropsStore.defUnit);
    if (!this.showsPrices) return pieces;
    return `${pieces}*${moneyInWords(realPrice)}=${moneyInWords(money)}`;
  }

  protected get showsPrices() {
    return true;
  }

  protected get showsDiscount() {
    return true;
  }
}
