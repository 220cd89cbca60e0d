import { makeAutoObservable, runInAction } from 'mobx';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { t } from '../../core/i18n';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { ALREADY_SAVED } from '../../net/alreadySaved';
import type { KZError } from '../../net/KZError';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import { GoodsApi } from '../GoodsApi';
import type { GoodsEditStore } from './GoodsEditStore';
import { goodsDefaults, REUSABLE } from './goodsDefaults';
import { goodsForm } from './goodsForm';

export interface Saved {
  val: number;
  dresCode: string;
  ver: number;
}

const TABLES = ['dres_style', 'dres_style_detail', 'dres_shop_sku'];

/** Sends the style in the editor, and then its stock where that is corrected beside it. */
export class GoodsSave {
  isRunning = false;
  /** The user agreed that the next save takes colours or sizes away of which something is left. */
  confirmDeleteHasStockSpec = false;
  private readonly saveKey = new SaveKey();
  /** The version that the editor has. */
  private ver?: number = undefined;
  /** The goods are there, though the answer that said so was lost. */
  private arrivedId?: number = undefined;
  /** The goods are saved, and their stock still isn't. */
  private withoutStock?: { content: string; saved: Saved } = undefined;

  constructor(private readonly store: GoodsEditStore) {
    makeAutoObservable<GoodsSave, 'store' | 'saveKey' | 'ver' | 'arrivedId' | 'withoutStock'>(
      this,
      {
        ...{ store: false, saveKey: false, ver: false, withoutStock: false },
        arrivedId: false,
        ...{ findShopsWithoutSpu: false, handlePublicShopData: false },
      },
    );
  }

  /** With `stay` the editor goes on with the saved goods. */
  async save(stay = false, _option = false): Promise<Saved> {
    const { store } = this;
    this.isRunning = true;
    try {
      await store.prices.settled();
      const form = goodsForm(store);
      const content = JSON.stringify(form);
      const saved =
        this.withoutStock?.content === content ? this.withoutStock.saved : await this.send(form);
      this.ver = saved.ver;
      await this.saveStock(content, saved);
      this.remember();
      await DbSyncSvc.execTasks(TABLES, true);
      if (stay || store.handBack.isWrStockInDetail) await this.goOnWith(saved);
      runInAction(() => store.resetBaseline());
      EventBus.emit(EventTypes.REFRESH_GOODS_LIST);
      return saved;
    } finally {
      runInAction(() => {
        this.isRunning = false;
        this.confirmDeleteHasStockSpec = false;
      });
    }
  }

  private async send(form: object, isAgain = false): Promise<Saved> {
    const { type, goodsId, originalData } = this.store;
    const edited = type === 'edit' ? { id: goodsId, ver: this.ver ?? originalData?.ver } : {};
    const own = this.arrivedId ? { id: this.arrivedId } : edited;
    const { confirmDeleteHasStockSpec } = this;
    try {
      const { data } = await this.saveKey.save((hashKey, savedId) => {
        this.arrivedId = savedId ?? this.arrivedId;
        return GoodsApi.saveGoods({
          jsonParam: {
            ...form,
            ...(savedId ? { id: savedId } : own),
            ...(confirmDeleteHasStockSpec && { confirmDeleteHasStockSpec }),
          },
          hashKey,
        });
      });
      this.arrivedId = undefined;
      return data;
    } catch (error) {
      // The answer to what went over the goods was lost too: this goes over them once more.
      const goesOver = (error as KZError).errorCode === ALREADY_SAVED && this.arrivedId;
      if (!goesOver || isAgain) throw error;
      return this.send(form, true);
    }
  }

  private async saveStock(content: string, saved: Saved) {
    try {
      await this.store.stock.adjustInv();
      this.withoutStock = undefined;
    } catch (error) {
      // The next attempt leaves out what is done.
      this.withoutStock = { content, saved };
      throw new Error(t('onlyStockNotSaved', { reason: (error as Error).message }));
    }
  }

  /** Whatever is changed from now on is changed of these goods. */
  private async goOnWith({ val, ver }: Saved) {
    const { store } = this;
    runInAction(() => {
      store.type = 'edit';
      store.goodsId = val;
      store.resetBaseline();
    });
    const detail = await GoodsApi.fetchGoodsDetails(val, store.shopId).catch(() => undefined);
    this.ver = detail?.ver ?? ver;
    if (detail) await store.showSaved(detail);
  }

  private remember() {
    const { type, properties } = this.store;
    if (type !== 'add') return;
    goodsDefaults.rememberLast(
      Object.fromEntries(REUSABLE.map((key) => [key, properties.get(key)])),
    );
  }

  /** The shops that would get the goods by sharing them. */
  findShopsWithoutSpu() {
    const { type, originalData } = this.store;
    const { shops, shopId } = stores.commonStore;
    const chosen = this.store.getPropertyFormValue('spuGroups');
    const own = String(shops.find(({ id }) => id === shopId)?.spuGroups ?? '').split(',')[0];
    const jsonParam =
      type === 'add'
        ? { spuGroup: chosen ?? own, tenantSpuId: '' }
        : { spuGroup: chosen, tenantSpuId: originalData?.tenantSpuId };
    return GoodsApi.findShopsWithoutSpu({ jsonParam });
  }

  /** The user doesn't want to be asked which shops get shared goods. */
  async handlePublicShopData(): Promise<boolean> {
    return Boolean(LocalRequireSettingSvc.shared().settings.get(SettingKeys.PUBLIC_SHOP_CONFIRM));
  }
}
