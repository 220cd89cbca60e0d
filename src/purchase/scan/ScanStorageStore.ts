import { computed, makeObservable, observable, runInAction } from 'mobx';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import type { BillResult } from '../../bill/editor/BillResult';
import { goodsKeyOf } from '../../bill/editor/styleMap';
import { withConsent } from '../../bill/refund/withConsent';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import type { InvAllocation } from '../../goods/editor/stock/GoodsScanInvAllocationStore';
import { GoodsApi } from '../../goods/GoodsApi';
import type { SkuRow, StyleEdit } from './ScanPreview';
import { type ScanResult, ScanStorageStoreV2 } from './ScanStorageStoreV2';

/** The fields of a supplier's code, or the photo of his ticket. */
interface BarcodeData extends Omit<ScanResult, 'storageType'> {
  isOrc?: boolean;
}

const THUMBNAIL = 90;

/**
 * A supplier's bill as sections of plain data, which are changed by the keys of their styles. What a change
 * means, and that a bill is stored once, is up to the store that the scan page works with.
 */
export class ScanStorageStore {
  readonly current: ScanStorageStoreV2;
  /** The bill that was stored. */
  billId?: number = undefined;

  constructor({ isOrc, ...scanned }: BarcodeData) {
    const storageType = isOrc ? StorageType.AI : StorageType.SCAN;
    this.current = new ScanStorageStoreV2({ ...scanned, storageType });
    makeObservable(this, { billId: observable, dataSource: computed });
  }

  async loadOriginalData() {
    await this.current.loadSpuGroups();
    await this.current.loadData();
  }

  get dataSource() {
    return this.current.leftStyles.map((style) => ({
      header: {
        key: style.id,
        code: style.code,
        dresName: style.name,
        goodsImg: getUrlFromAllByHeight.docURLWithWH(style.docIds[0], THUMBNAIL, THUMBNAIL),
        goodsImgs: style.docIds,
        num: style.num,
        money: style.money,
        merge: style.isMerged,
        cover: style.covers,
        localGoodsItem: style.local,
        enableEditDressCode: style.isManualCodeTarget,
        conflict: style.messages.join('\n'),
      },
      data: this.current.expendSPUs.get(style.id) ? style.rows : [],
    }));
  }

  private styleOf(styleKey: string) {
    return this.current.styles.find(({ id }) => id === styleKey);
  }

  /** A new spread of the pieces ends a merge. */
  updateUserChange(
    styleKey: string,
    { allocationInv = [], ...change }: StyleEdit & { allocationInv?: readonly InvAllocation[] },
  ) {
    const style = this.styleOf(styleKey);
    if (!style) return;
    const { edits } = this.current;
    edits.updateCustomEdit(styleKey, change);
    if (allocationInv.length) edits.reGenColorSizeFromScanPreviewMap(style, allocationInv);
  }

  /** Takes off a colour and size, or the whole style. */
  removeSku(styleKey: string, row?: SkuRow) {
    const style = this.styleOf(styleKey);
    if (!style) return;
    if (row) this.current.edits.delSKU(style, row);
    else this.current.edits.delSPU(style);
  }

  get totalMoney() {
    return Math.abs(this.current.bill.totalMoney);
  }

  get scanRemoveGoodsMoney() {
    return this.current.bill.totalDelMoney;
  }

  /** What goes back though the shop doesn't know it, or never got as much of it from the supplier. */
  async onCheckReturnGoodNum() {
    const { provider, styles } = this.current;
    if (!provider) return [];
    const returned = styles.flatMap(({ record, code, leftRows }) =>
      leftRows
        .filter(({ num }) => num < 0)
        .map(({ color, colorId, size, sizeId, num }) => ({
          tenantSpuId: record.localTenantSpuId,
          code,
          color,
          colorId,
          size,
          sizeId,
          num,
          compId: provider.id,
          soldNum: 0,
        })),
    );
    const unknown = returned.filter(({ tenantSpuId }) => !tenantSpuId);
    const details = returned.filter(({ tenantSpuId }) => tenantSpuId);
    if (!details.length) return unknown;
    const { data } = await BillApiSvc.checkAllGoodPurchaseNum({ details });
    const lines = new Map(details.map((line) => [goodsKeyOf(line), line]));
    const tooMany = (data.rows ?? []).flatMap((row) => {
      const line = row.overFlag && lines.get(goodsKeyOf(row));
      return line ? { ...line, soldNum: row.purNum ?? 0 } : [];
    });
    return [...unknown, ...tooMany];
  }

  /** The shops that lack some of the goods, each one once. */
  async findShopsWithoutSpuBatch() {
    const { bill, leftStyles } = this.current;
    const tenantSpuIds = leftStyles.flatMap(({ record }) => record.tenantSpuId ?? []).join();
    const jsonParam = { spuGroup: bill.spuGroup, tenantSpuIds };
    const { data } = await GoodsApi.findShopsWithoutSpuBatch({ jsonParam });
    const shops = (data.rows ?? []).flatMap(({ v2 }) => v2 ?? []);
    return [...new Map(shops.map((shop) => [shop.id, shop])).values()];
  }

  /** The bill as it would be stored, unpaid. */
  formData() {
    this.current.bill.check();
    return this.current.bill.formData(false);
  }

  /** Stores the bill along with what stands on the accounts. */
  async save(): Promise<BillResult> {
    this.current.bill.check();
    const saved = await withConsent((consent) => this.current.submission.commit(true, consent));
    runInAction(() => {
      this.billId = saved.val;
    });
    return saved;
  }
}
