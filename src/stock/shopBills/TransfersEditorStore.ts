import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import { BillType } from '../../bill/BillType';
import { BillApiSvc, type SaveReply } from '../../bill/editor/BillApiSvc';
import { priceOfType } from '../../bill/editor/salePriceType';
import { goodsKeyOf } from '../../bill/editor/styleMap';
import { maySeeTransferPrices } from '../../bill/maySeeTransferPrices';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { Features } from '../../core/rights/Features';
import { seesCosts } from '../../core/rights/seesCosts';
import { withoutFigures } from '../../core/rights/withoutFigures';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import type { ServerResponse } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import type { SavedShopBill } from './editShopBill';
import { type OtherShop, type ShopBillForm, ShopBillStore } from './ShopBillStore';

declare module '../../core/stores' {
  interface Stores {
    transfersEditorStore: TransfersEditorStore;
  }
}

export interface TransferKind {
  /** Goods go to a shop of another business in the chain. */
  isChainTransfer?: boolean;
  /** Such a shop is asked for goods. */
  isMoveGoods?: boolean;
}

const DEMAND_LINES = 400;

/** The shops with which goods can be exchanged. */
const loadChainShops = operation<Rows<OtherShop>>('vx-rofa-chain-exchangeShops');

const loadExchangedStyles = operation<{ ids?: number[] }>('vx-inv-chain-move-styles');

const saveInChain = {
  add: operation<SaveReply>('vx-inv-chain-move-out-bill-save'),
  edit: operation<SaveReply>('vx-inv-chain-move-bill-edit'),
  ask: operation<SaveReply>('vx-inv-chain-move-ask-bill-save'),
};

/** Goods that leave the shop for another one, or that one of the chain is asked for. */
export class TransfersEditorStore extends ShopBillStore {
  readonly billType = BillType.TRANSFERS;
  isChainTransfer = false;
  isMoveGoods = false;
  /** What the chosen shop of another business has as well. */
  exchangedStyles?: number[] = undefined;
  private readonly styleReads = new NewestRequest();

  constructor() {
    super();
    makeObservable(this, {
      isChainTransfer: observable,
      isMoveGoods: observable,
      exchangedStyles: observableRef,
      enableShowPrice: computed,
      setKind: action,
    });
    reaction(
      () => (this.isChainTransfer ? this.shop?.id : undefined),
      (shopId) => this.readExchangedStyles(shopId),
    );
  }

  /** Where it can't be read, all goods are on offer, and the server says which ones it refuses. */
  private async readExchangedStyles(shopId?: number) {
    this.styleReads.drop();
    runInAction(() => {
      this.exchangedStyles = undefined;
    });
    if (!shopId) return;
    const answer = loadExchangedStyles({ jsonParam: { shopId } });
    await this.styleReads
      .apply(answer, ({ data }) => {
        this.exchangedStyles = data?.ids;
      })
      .catch(() => undefined);
  }

  /** The kind belongs to the editor: it stays for the next bill. */
  setKind({ isChainTransfer = false, isMoveGoods = false }: TransferKind) {
    this.isChainTransfer = isChainTransfer || isMoveGoods;
    this.isMoveGoods = isMoveGoods;
    // Nothing leaves the shop yet.
    this.isOrder = isMoveGoods;
    this.goodsPriceType = this.transfersPriceType;
  }

  get title() {
    return t(this.isMoveGoods ? 'demandBill' : 'transfersBill');
  }

  protected get draftKind() {
    return `${this.isChainTransfer ? 'ChainTransfers' : 'Transfers'}${this.isMoveGoods ? 'MoveGoods' : 'Transfer'}`;
  }

  // --- Prices

  /** The price type that goods have between shops; 0 is what they cost. */
  get transfersPriceType() {
    return stores.commonStore.transferPriceType;
  }

  override get enableShowPrice() {
    return !this.isChainTransfer && maySeeTransferPrices();
  }

  get enableModifyPrice() {
    const { showAndEditTransferPrice } = Features.transferOut;
    return this.enableShowPrice && stores.commonStore.hasPermission(showAndEditTransferPrice);
  }

  override getPrice(goodsItem: GoodsItem): number {
    const type = this.transfersPriceType;
    if (type) return priceOfType(goodsItem, type) || priceOfType(goodsItem, 1);
    return Number(goodsItem.skuItem?.purPrice ?? goodsItem.purchasePrice) || 0;
  }

  /** No discount or former price changes it. */
  override realPriceOf(_goodsItem: GoodsItem, price: number) {
    return price;
  }

  /** Whoever may not know what goods cost leaves it to the server. */
  private get knowsPrices() {
    return this.transfersPriceType > 0 || seesCosts();
  }

  // --- Lines

  override get maxLines() {
    return this.isMoveGoods ? DEMAND_LINES : super.maxLines;
  }

  override async otherShops() {
    if (!this.isChainTransfer) return super.otherShops();
    const { data } = await loadChainShops();
    return data.rows ?? [];
  }

  // --- Saving

  override refusal() {
    return this.isMoveGoods && !this.shop?.id ? t('selTargetShop') : super.refusal();
  }

  /** The transfer that is changed, with its lines by their goods: all that its editor may know goes back. */
  private get saved() {
    const loaded: { id?: number; saved?: SavedShopBill } | undefined = this.originData?.main;
    const saved = (this.type === 'edit' && loaded?.saved) || {};
    const { lines = [], billDetails, details, vxCaption, ...head } = saved;
    const known = (record: object) => (seesCosts() ? record : withoutFigures(record));
    const byGoods = lines.map(
      ({ vxCaption: _caption, ...line }) => [goodsKeyOf(line), known(line)] as const,
    );
    return { head: known(head), lines: new Map(byGoods) };
  }

  protected override send(form: ShopBillForm) {
    const { id, ver, hashKey, shopId, otherShopId, ownerId, proDate, rem, totalNum } = form.main;
    const known = id ? { id, ver } : {};
    const lines = this.filledLines(form);
    const chainUnitId = this.shop?.unitId;
    if (this.isMoveGoods) {
      const details = lines.map(({ tenantSpuId, colorId, sizeId, num, rem: note }) => ({
        spuId: tenantSpuId,
        colorId,
        sizeId,
        num,
        rem: note,
      }));
      const demand = { shopId, targetShopId: otherShopId, chainUnitId, proDate, ownerId };
      const jsonParam = { ...known, ...demand, totalNum, rem, hashKey, source: 'ROFA', details };
      return saveInChain.ask({ jsonParam });
    }
    const { saved } = this;
    const { unitId } = stores.commonStore;
    const billDetails = lines.map((line) => ({
      ...saved.lines.get(goodsKeyOf(line)),
      unitId,
      tenantSpuId: line.tenantSpuId,
      colorId: line.colorId,
      sizeId: line.sizeId,
      commitNum: line.num,
      rem: line.rem,
      ...(this.knowsPrices && {
        price: line.realPrice,
        realPrice: line.realPrice,
        money: line.money,
      }),
    }));
    const transfer = {
      ...saved.head,
      ...known,
      unitId,
      shopId,
      otherShopId,
      bizDate: proDate,
      deliver: ownerId,
      rem,
      hashKey,
      totalNum,
      ...(this.knowsPrices && { totalMoney: form.main.totalMoney }),
    };
    if (!this.isChainTransfer) {
      return BillApiSvc.saveTransfersBill({ jsonParam: { ...transfer, billDetails } });
    }
    return id
      ? saveInChain.edit({ jsonParam: { ...transfer, details: billDetails } })
      : saveInChain.add({ jsonParam: { ...transfer, chainUnitId, billDetails } });
  }

  override updateList({ data }: Pick<ServerResponse<SaveReply>, 'data'>) {
    const { transfersOutHistoryStore, chainTransfersOutHistoryStore, moveGoodsApplyHistoryStore } =
      stores;
    const list = this.isMoveGoods
      ? moveGoodsApplyHistoryStore
      : this.isChainTransfer
        ? chainTransfersOutHistoryStore
        : transfersOutHistoryStore;
    const renewed = this.type === 'edit' ? list?.updateBill(data.val) : list?.reload();
    // It is saved, whether or not the list can be loaded again.
    renewed?.catch(() => undefined);
    if (this.isChainTransfer) EventBus.emit(EventTypes.CHAIN_TRANSFER_SUCCESS);
    else EventBus.emit(EventTypes.SYNC_TRANSFERS);
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    return Object.assign(super.billResult(response), {
      isChain: this.isChainTransfer,
      totalSum: this.enableShowPrice ? this.totalMoney : 0,
      transfersOutName: this.isMoveGoods ? this.shop?.name : stores.userStore.user?.shopName,
      transfersInName: this.isMoveGoods ? stores.userStore.user?.shopName : (this.shop?.name ?? ''),
    });
  }

  override reset() {
    super.reset();
    this.goodsPriceType = this.transfersPriceType;
  }
}
