import { computed, makeObservable, runInAction } from 'mobx';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { withLoading } from '../../components/popup/withLoading';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { TextUtl } from '../../core/texts/TextUtl';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsQuery } from '../../db/GoodsQuery';
import type { PriceField } from '../../goods/editor/GoodsDetail';
import { IConflictSPUErrorType } from '../../goods/editor/ScanStorageTypes';
import { GoodsApi } from '../../goods/GoodsApi';
import type { Conflict } from './ScanPreview';
import { ScanStorageApi } from './ScanStorageApi';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import { normalizeScanStorageCode, type ScanStyle } from './ScanStyle';

const { BARCODE_REPEAT, SPU_INVALID, DRES_CODE_REPEAT, DRES_CODE_HAS_CHINESE } =
  IConflictSPUErrorType;

/** Goods of the shop that have a code which somebody typed. */
export interface LocalGoods {
  id?: number;
  spuCommonDto?: { code: string; name: string; suppSpuId?: number; origId?: number };
  isChain?: number | boolean;
}

/** What the shop's own goods keep the supplier's from: codes, barcodes, goods that are disabled. */
export class ScanConflicts {
  /** Of two questions about one style the newer counts. */
  private readonly lookups = new Map<string, NewestRequest>();
  private readonly prechecks = new NewestRequest();

  constructor(private readonly store: ScanStorageStoreV2) {
    makeObservable(this, { repeatedCodes: computed, preConflictSPUs: computed });
  }

  /** Codes that two styles of the bill have. Goods to which one was bound aren't made here. */
  get repeatedCodes(): ReadonlySet<string> {
    const seen = new Set<string>();
    const repeated = new Set<string>();
    for (const style of this.store.styles) {
      const code = normalizeScanStorageCode(style.code);
      if (style.isRemoved || style.local || !code) continue;
      if (seen.has(code)) repeated.add(code);
      seen.add(code);
    }
    return repeated;
  }

  /** The styles that can't be stored as they are. */
  get preConflictSPUs(): ScanStyle[] {
    return this.store.leftStyles.filter(({ messages }) => messages.length);
  }

  /** What the bill itself says already. */
  noteFirst() {
    for (const { record } of this.store.styles) {
      if (!record.localTenantSpuId || Number(record.isStrictMatch) === 1) continue;
      const msg = t('product_with_style_number_exists', { code: record.localDresCode });
      this.add(record.providerStyleCode, { type: DRES_CODE_REPEAT, msg });
    }
  }

  private add(code: string, conflict: Conflict) {
    const key = normalizeScanStorageCode(code);
    const { preConflictSPUCodes } = this.store;
    const others = (preConflictSPUCodes.get(key) ?? []).filter(
      ({ type }) => type !== conflict.type,
    );
    preConflictSPUCodes.set(key, [...others, conflict]);
  }

  private remove(code: string, type: Conflict['type']) {
    const key = normalizeScanStorageCode(code);
    const left = (this.store.preConflictSPUCodes.get(key) ?? []).filter((one) => one.type !== type);
    if (left.length) this.store.preConflictSPUCodes.set(key, left);
    else this.store.preConflictSPUCodes.delete(key);
  }

  /** Asks whether goods of the shop have a code that was typed. What can't be asked stays. */
  async checkCode(style: ScanStyle) {
    const { code, id } = style;
    const newest = this.lookups.get(id) ?? new NewestRequest();
    this.lookups.set(id, newest);
    if (!code) return newest.drop();
    const isForeign =
      stores.commonStore.businessParams.rofa_barcode_mode === '0' && TextUtl.containsChinese(code);
    runInAction(() => {
      const msg = t('product_code_contains_chinese', { name: code });
      if (isForeign) this.add(code, { type: DRES_CODE_HAS_CHINESE, msg });
    });
    try {
      const request = Promise.all([
        ScanStorageApi.getBeanByCode({ code }).catch(() => undefined),
        GoodsQuery.getGoodsWithCodes([code]),
      ]);
      await newest.apply(request, ([answer, [known]]) => {
        const data = answer?.data;
        // Without an answer the device may know them: a cover would change their price.
        if (data?.spuCommonDto || (!answer && known)) {
          const price = known?.[this.store.prices.defaultPriceKey as PriceField];
          const namesake = { id: data?.id ?? known?.id, code, price };
          this.store.edits.updateCustomEdit(id, { namesake });
        }
        if (!answer) return;
        if (data?.spuCommonDto) {
          const msg = this.getLocalCodeConflictMessage(style, data);
          this.add(code, { type: DRES_CODE_REPEAT, msg });
        } else {
          this.remove(code, DRES_CODE_REPEAT);
        }
      });
    } catch {}
  }

  /** The same goods came from this supplier before, or others have the code. */
  private getLocalCodeConflictMessage(
    { record }: ScanStyle,
    { spuCommonDto, isChain }: LocalGoods,
  ) {
    const { code, name, suppSpuId, origId } = spuCommonDto ?? {};
    const isSame = !isChain && [suppSpuId, origId].some((id) => id && id === record.spuOrigId);
    return t(isSame ? 'scanLocalCodeConflictDetail' : 'scanLocalCodeConflictAdjustOrCover', {
      code,
      name: name || t('scanLocalGoodsUnnamed'),
    });
  }

  /** Asks the server what stands in the way, and marks the styles. */
  async precheck() {
    const { store } = this;
    const details = store.bill.genDetails();
    const asked = new Set(details.map(({ dresCode }) => normalizeScanStorageCode(dresCode)));
    const request = ScanStorageApi.storagePreCheck({
      jsonParam: { compId: store.provider?.id, details },
    });
    await this.prechecks.apply(request, ({ data }) => {
      const found = Object.entries(data ?? {});
      if (!found.every(([, errors]) => Array.isArray(errors))) {
        throw new Error(t('scanConflictBatchQueryUnknown'));
      }
      // Codes that were typed meanwhile have been looked up by themselves.
      const left = [...store.preConflictSPUCodes].flatMap(([code, errors]) => {
        const own = errors.filter(
          ({ type }) =>
            type === DRES_CODE_HAS_CHINESE || !asked.has(normalizeScanStorageCode(code)),
        );
        return own.length ? [[code, own] as const] : [];
      });
      store.preConflictSPUCodes.replace(left);
      // What it said of an earlier try has been answered anew.
      store.conflictSPUs.clear();
      for (const [code, errors] of found) for (const error of errors) this.add(code, error);
    });
  }

  private stylesWith(type: Conflict['type']) {
    return this.store.leftStyles.filter(({ errors }) =>
      errors.some((error) => error.type === type && !error.handled),
    );
  }

  /**
   * Goes through what the server found: repeated barcodes can be left out, codes in use keep their styles
   * marked, and disabled goods can be enabled. Says whether the bill can go on.
   */
  async handleStorageInvalidAndBarcodeConflictPreCheck(): Promise<boolean> {
    await withLoading(() => this.precheck());
    const repeated = this.stylesWith(BARCODE_REPEAT);
    if (repeated.length && !(await this.leaveOutBarcodes(repeated))) return false;
    // With another code a style doesn't become the disabled goods.
    const isOpen = ({ type, handled }: Conflict) => !handled && type !== SPU_INVALID;
    if (this.store.leftStyles.some(({ errors }) => errors.some(isOpen))) return false;
    const disabled = this.stylesWith(SPU_INVALID);
    if (disabled.length && !(await this.enableGoods(disabled))) return false;
    return !this.preConflictSPUs.length;
  }

  private async enableGoods(styles: ScanStyle[]) {
    const message = [t('disabledProductsExist', { num: styles.length }), t('pleaseHandleFirst')];
    const mayEnable = PermissionSvc.hasPermission(Features.goods.batchEnable);
    const isWanted = await asyncConfirmAlert({
      message: listed(message, '，'),
      confirmBtnTxt: mayEnable ? t('scanEnableGoods') : undefined,
      showCancelBtn: mayEnable,
    });
    if (!mayEnable || !isWanted) return false;
    const ids = styles.flatMap(({ isManualCodeTarget, namesake, edit, local, record }) => {
      if (isManualCodeTarget && namesake?.id) return namesake.id;
      return edit.goodsId ?? local?.tenantSpuId ?? record.localTenantSpuId ?? [];
    });
    await withLoading(async () => {
      await GoodsApi.goodsFlagChanged({
        apiKey: 'vx-dres-spu-enableByWhere',
        hashKey: newHashKey(),
        spuRange: { tenantSpuIds: ids.join() },
      });
      await DbSyncSvc.execTasks(['dres_style'], true);
    });
    runInAction(() => {
      for (const { code } of styles) this.remove(code, SPU_INVALID);
    });
    return true;
  }

  private async leaveOutBarcodes(styles: ScanStyle[]) {
    const message = [t('goodsBarcodeDuplicate', { num: styles.length }), t('pleaseHandleFirst')];
    const isWanted = await asyncConfirmAlert({
      message: listed(message, '，'),
      confirmBtnTxt: t('oneClickProcess'),
      showCancelBtn: true,
    });
    if (!isWanted) return false;
    runInAction(() => {
      for (const { id } of styles) this.store.useProviderBarCodeSPUMap.delete(id);
    });
    return true;
  }
}
