import { computed, makeObservable, runInAction } from 'mobx';
import { loadSpecialGoods } from '../../core/loadSpecialGoods';
import { plus } from '../../core/numbers/DecimalMath';
import { getCreateSpuPaySetting } from '../../core/parameters/getCreateSpuPaySetting';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { extraPropsKeys, StorageType, spuProps } from '../../goods/editor/ScanStorageTypes';
import { GoodsApi } from '../../goods/GoodsApi';
import { REMOVED_GOODS } from '../PurchaseEditorStore';
import { SupplierPayment } from '../SupplierPayment';
import { supplierTotal } from '../supplierTotal';
import { mayNameSuppliers } from '../ticket/TicketSupplier';
import { genSKUKey, UNIFORM } from './ScanPreview';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';

/** The supplier's read text: only our server's preview says it, and the form takes it back as it came. */
const NOT_SENT = ['supplierProps', 'localSpuDto', 'localFlag', 'vxCaption'];

const AI_SOURCE = 15;

interface ShopName {
  id: number;
  name: string;
}

/** What the goods come to, and the one bill that stores them. */
export class ScanBillForm {
  readonly payment = new SupplierPayment({
    total: () => this.totalMoney,
    said: () => this.store.scanPrewData,
    supplierId: () => this.store.provider?.id,
    isRefund: () => this.isReturn || this.totalMoney < 0,
    isOrder: () => this.store.convertToOrder,
    date: () => this.store.proDate,
  });

  constructor(private readonly store: ScanStorageStoreV2) {
    makeObservable(this, {
      goodsMoney: computed,
      totalNum: computed,
      totalDelMoney: computed,
    });
  }

  // --- Sums

  get totalNum() {
    return plus(0, ...this.store.styles.map(({ num }) => num));
  }

  get goodsMoney() {
    return plus(0, ...this.store.styles.map(({ money }) => money));
  }

  /** What was taken off a scanned bill, as it came. */
  private get removedRows() {
    const { storageType, delSpuMap, styles } = this.store;
    if (storageType !== StorageType.SCAN) return [];
    return styles.flatMap(({ id, record, isRemoved }) => {
      const keys = delSpuMap.get(id);
      if (!keys) return [];
      return record.colorSizeDetails
        .filter((row) => isRemoved || keys.includes(genSKUKey(id, row)))
        .map(({ colorId, sizeId, money = 0 }) => ({ spuOrigId: id, colorId, sizeId, money }));
    });
  }

  /** It belongs to the bill's sum all the same. */
  get totalDelMoney() {
    const isKnown = stores.commonStore.specialGoods.some(({ code }) => code === REMOVED_GOODS);
    return isKnown ? plus(0, ...this.removedRows.map(({ money }) => money)) : 0;
  }

  get totalSalesMoney() {
    return plus(this.goodsMoney, this.totalDelMoney);
  }

  get isReturn() {
    return this.totalSalesMoney < 0;
  }

  /** What the goods came to before anything was changed. */
  private get sentMoney() {
    return plus(0, ...this.store.styles.map(({ record }) => record.money ?? 0));
  }

  get favorMoney(): number {
    const { _favorMoney, scanPrewData } = this.store;
    if (_favorMoney !== undefined) return _favorMoney;
    const given = Number(scanPrewData?.favorMoney) || 0;
    // A discount on more goods than are left would make the supplier pay. On his own bill he means it: he
    // can let off more than an exchange costs.
    return given > Math.abs(this.totalSalesMoney) && !this.isAsSent ? 0 : given;
  }

  /** Why so much can't be let off. What the supplier lets off himself may be more than the goods cost. */
  checkFavorMoney(money: number) {
    const { totalSalesMoney, otherCost, store } = this;
    const due = plus(Math.abs(totalSalesMoney), otherCost);
    const isHis = money === (Number(store.scanPrewData?.favorMoney) || 0) && this.isAsSent;
    if (money < 0) return t('pleaseInputNumber');
    return money > due && !isHis
      ? t('enter_value_less_than_num', { num: moneyText(due) })
      : undefined;
  }

  /** The goods are those of the supplier's own bill. */
  private get isAsSent() {
    return this.store.storageType === StorageType.SCAN && this.totalSalesMoney === this.sentMoney;
  }

  get otherCost(): number {
    return this.store._otherCost ?? (Number(this.store.scanPrewData?.otherCost) || 0);
  }

  get totalMoney() {
    return supplierTotal(this.totalSalesMoney, this);
  }

  // --- The form

  private lineOf(style: ScanStyle) {
    const { record, edit, local, isStrictMatch, lines, num, money, isMerged, takesBarcodes } =
      style;
    const { store } = this;
    const priced = { ...record, ...store.prices.pricesOf(style) };
    const kept = Object.entries(priced).filter(
      ([name]) =>
        !NOT_SENT.includes(name) &&
        !(name.startsWith('stdprice') && store.prices.keepsOwnPrice(style, name)),
    );
    const { localTenantSpuId, ...fields } = Object.fromEntries(kept);
    const goodsId = edit.goodsId ?? (isStrictMatch || edit.code ? localTenantSpuId : undefined);
    const properties = [...extraPropsKeys, ...spuProps].flatMap((key) => {
      const value = store.propertyOf(style, key)?.value;
      return value ? [[key, value]] : [];
    });
    const tagPrice = store.prices.getTagPrice(style);
    // What the goods editor has saved is there already.
    const isSaved = edit.goodsId && !(isStrictMatch && edit.decidedPrices?.length);
    return {
      ...fields,
      ...Object.fromEntries(properties),
      ...(tagPrice && { tagPrice }),
      dresCode: style.code,
      dresName: style.name,
      ...(isStrictMatch && style.typedName && { renameFlag: 1 }),
      docId: style.docIds.join(),
      ...(goodsId && { localTenantSpuId: goodsId }),
      ...(isSaved && { updateSpuFlag: 0 }),
      ...(local && { manualTenantSpuId: local.tenantSpuId }),
      // Chosen goods stay as they are. What the editor saved has its code by now, which is no conflict if covered.
      coverFlag: style.covers && !local && (isSaved || !edit.goodsId) ? 1 : 0,
      specialFlag: 0,
      num,
      money,
      colorSizeDetails: lines.map(({ barcode, index: _index, ...row }) => ({
        ...row,
        ...(isMerged && UNIFORM),
        ...(takesBarcodes && !isMerged && barcode && { barcode }),
      })),
    };
  }

  genDetails() {
    // In one action, what all lines ask for is worked out once.
    return runInAction(() =>
      this.store.styles.filter(({ lines }) => lines.length).map((style) => this.lineOf(style)),
    );
  }

  /** The goods group in which new goods are known. */
  get spuGroup() {
    const { shops, shopId } = stores.commonStore;
    const own = String(shops.find(({ id }) => id === shopId)?.spuGroups ?? '').split(',')[0];
    return this.store.currSpuGroupItem?.id ?? (own || undefined);
  }

  private async removedLine() {
    if (!this.totalDelMoney) return [];
    if (!stores.commonStore.specialGoods.length) await loadSpecialGoods();
    const special = stores.commonStore.specialGoods.find(({ code }) => code === REMOVED_GOODS);
    if (!special) return [];
    const { totalDelMoney: money } = this;
    const line = { num: Math.sign(money), price: Math.abs(money) };
    return [{ tenantSpuId: special.id, ...line, coverFlag: 0, specialFlag: 1 }];
  }

  /** The whole request; with payment, how much goes on which account. */
  async formData(isPaid: boolean) {
    const { store, isReturn, payment } = this;
    const { storageType, scanPrewData, scanResult, hashkey, convertToOrder } = store;
    const isAI = storageType === StorageType.AI;
    const lines = this.genDetails();
    if (!lines.length) throw new Error(t('nonBillCantSave'));
    const { stoppedNote } = payment.accounts;
    if (isPaid && stoppedNote) throw new Error(stoppedNote);
    const signed = (amount: number) => (isReturn && amount ? -amount : amount);
    const source = isAI
      ? {
          srcType: AI_SOURCE,
          ...(scanPrewData?.ocrTicketId
            ? { ocrTicketId: scanPrewData.ocrTicketId }
            : { docId: scanResult.docId }),
          ...(scanPrewData?.billVer !== undefined && { billVer: scanPrewData.billVer }),
          ...(convertToOrder && { convertToOrder: 1 }),
        }
      : scanPrewData;
    const setting =
      !isPaid && (isAI || !convertToOrder) && getCreateSpuPaySetting(stores.commonStore);
    const jsonParam = {
      ...source,
      compId: store.provider?.id ?? '',
      details: [...lines, ...(await this.removedLine())],
      favorMoney: signed(this.favorMoney),
      otherCost: signed(this.otherCost),
      totalMoney: this.totalMoney,
      totalNum: this.totalNum,
      proDate: store.proDate,
      isPublic: store.isPublic ? 1 : 0,
      hashKey: hashkey,
      ...(this.spuGroup && { spuGroup: this.spuGroup }),
      ...(scanResult.from && { from: scanResult.from }),
      // What it costs only the server knows.
      ...(!seesCosts() && { removedRows: this.removedRows }),
      ...(setting && { create_spu_pay_setting: setting }),
      ...(isPaid && payment.form),
    };
    return { jsonParam, hashKey: hashkey };
  }

  // --- What has to be known first

  /** Refuses what can't be stored yet. */
  check() {
    const { store } = this;
    if (store.batchImageUpload.hasUnfinished) throw new Error(t('batchImageUploadUnfinished'));
    if (!store.provider?.id) {
      throw new Error(t(mayNameSuppliers() ? 'selectProvider' : 'firstBillOfSupplier'));
    }
    const refusal = this.checkFavorMoney(this.favorMoney);
    if (refusal) throw new Error(captioned(t('favorMoney'), refusal));
    if (store.spuGroups.length > 1 && !store.currSpuGroupItem) {
      throw new Error(t('goodsGroupCantBeNull'));
    }
    const unread = store.leftStyles.find(
      ({ isMerged, lines }) =>
        !isMerged && lines.some(({ colorId, sizeId }) => colorId < 0 || sizeId < 0),
    );
    if (unread) throw new Error(captioned(unread.name, t('pleaseCompleteSpec')));
  }

  /** The other shops that would get the goods; none where that can't be asked. */
  async queryPublicSyncShops(): Promise<ShopName[]> {
    const { spuGroup, store } = this;
    const goodsIds = store.leftStyles.map(
      ({ local, record }) => local?.tenantSpuId ?? record.localTenantSpuId,
    );
    const jsonParam = { spuGroup, tenantSpuIds: goodsIds.join() };
    const { shopId } = stores.commonStore;
    try {
      // No shop has goods that are new.
      const { data } = goodsIds.every(Boolean)
        ? await GoodsApi.findShopsWithoutSpuBatch({ jsonParam })
        : await GoodsApi.findShopsWithoutSpu({ jsonParam: { spuGroup } });
      const found = (data.rows ?? []).flatMap((row) => ('id' in row ? row : (row.v2 ?? [])));
      const shops = new Map(found.map((shop) => [shop.id, shop]));
      shops.delete(shopId);
      return [...shops.values()];
    } catch {
      return [];
    }
  }
}
