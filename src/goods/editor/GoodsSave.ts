import { makeAutoObservable, runInAction } from 'mobx';
import { withConsent } from '../../bill/refund/withConsent';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import { GoodsApi } from '../GoodsApi';
import type { GoodsEditStore } from './GoodsEditStore';
import { goodsDefaults } from './goodsDefaults';
import { goodsForm } from './goodsForm';
import { type GoodsForm, goodsText } from './goodsText';
import { REUSABLE } from './reusedToday';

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
  /** The cost is that of a newer delivery: what was sold before it keeps its own. */
  isDeliveryCost = false;
  private readonly record = new SharedRecord<GoodsForm, { data: Saved }>({
    what: 'goods',
    send: (jsonParam, hashKey) => GoodsApi.saveGoods({ jsonParam, hashKey }),
    readAnew: () => this.readAnew(),
    textOf: (field, form) => goodsText(this.store, field, form),
  });
  /** The goods are saved, and their stock still isn't. */
  private withoutStock?: { content: string; saved: Saved } = undefined;

  constructor(private readonly store: GoodsEditStore) {
    makeAutoObservable<GoodsSave, 'store' | 'record' | 'withoutStock' | 'readAnew'>(this, {
      store: false,
      record: false,
      withoutStock: false,
      readAnew: false,
      form: false,
      findShopsWithoutSpu: false,
      handlePublicShopData: false,
    });
  }

  /** With `stay` the editor goes on with the saved goods. */
  async save(stay = false, _option = false): Promise<Saved> {
    const { store } = this;
    this.isRunning = true;
    try {
      await store.prices.settled();
      const { form } = this;
      const content = JSON.stringify(form);
      const saved =
        this.withoutStock?.content === content ? this.withoutStock.saved : await this.send(form);
      await this.saveStock(form, saved);
      this.remember();
      // From here on a draft of it would make a second one.
      runInAction(() => store.markSaved());
      await DbSyncSvc.execTasks(TABLES, true);
      if (stay || store.handBack.isWrStockInDetail) await this.goOnWith(saved);
      runInAction(() => store.markSaved());
      EventBus.emit(EventTypes.REFRESH_GOODS_LIST);
      return saved;
    } finally {
      runInAction(() => {
        this.isRunning = false;
        this.confirmDeleteHasStockSpec = false;
      });
    }
  }

  private async send(form: GoodsForm) {
    // Whatever becomes of the answer, the server may have this form now, and no former one.
    this.withoutStock = undefined;
    const { confirmDeleteHasStockSpec, isDeliveryCost } = this;
    const own = {
      ...(confirmDeleteHasStockSpec && { confirmDeleteHasStockSpec }),
      ...(isDeliveryCost && { isDeliveryCost }),
    };
    const { data } = await withConsent((consent) =>
      this.record.save({ ...form, ...own, ...(consent && { consent }) }),
    );
    return data;
  }

  get form(): GoodsForm {
    const { store } = this;
    const { type, goodsId, originalData } = store;
    return {
      ...goodsForm(store),
      ...(type === 'edit' && { id: Number(goodsId), ver: originalData?.ver }),
    };
  }

  /** The editor shows goods as they are: from here on changes are the user's. */
  opened() {
    this.record.opened(this.store.type === 'edit' ? this.form : undefined);
  }

  /** The editor goes on with a draft. */
  resume() {
    return this.record.resume();
  }

  private async readAnew() {
    const now = await this.store.openAnew();
    return now.saving.form;
  }

  private async saveStock(form: GoodsForm, saved: Saved) {
    const { store } = this;
    try {
      await store.stock.adjustInv();
      this.withoutStock = undefined;
    } catch (error) {
      // The next attempt leaves out what is done, and what is changed until then is changed of these goods.
      const { ver = form.ver } = saved;
      const known = { ...form, ver };
      this.withoutStock = { content: JSON.stringify(known), saved };
      this.record.opened(known);
      runInAction(() => {
        store.originalData = store.originalData && { ...store.originalData, ver };
      });
      throw new Error(t('onlyStockNotSaved', { reason: (error as Error).message }));
    }
  }

  /** Whatever is changed from now on is changed of these goods. */
  private async goOnWith({ val }: Saved) {
    const { store } = this;
    runInAction(() => {
      store.type = 'edit';
      store.goodsId = val;
      store.markSaved();
    });
    const detail = await GoodsApi.fetchGoodsDetails(val, store.shopId).catch(() => undefined);
    if (detail) await store.showSaved(detail);
    else this.opened();
  }

  private remember() {
    const { type, properties, colors, sizes } = this.store;
    if (type !== 'add') return;
    const codesOf = (specs: typeof colors) => specs.map(({ codeValue }) => Number(codeValue));
    goodsDefaults.rememberSpecs({ colorIds: codesOf(colors), sizeIds: codesOf(sizes) });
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
