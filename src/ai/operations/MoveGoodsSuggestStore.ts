import { action, computed, makeObservable, observable } from 'mobx';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import type { ListParams } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { DateUtl } from '../../core/DateUtl';
import { plus } from '../../core/DecimalMath';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';
import { OperationsSvc } from './OperationsSvc';
import { SuggestionListStore } from './SuggestionListStore';

interface Sku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
}

/** A shop that could sell what rests here. */
interface Suggestion {
  shopId: number;
  name: string;
  num: number;
}

export interface MoveItem extends Sku {
  tenantSkuId: number;
  name: string;
  code: string;
  docId?: string;
  stockNum: number;
  vxCaption?: Record<string, string>;
  matchedTokens?: string[];
  moveSuggestions: Suggestion[];
}

/** Some pieces of a colour and size for one of the shops. */
export type Move = Sku & Suggestion;

export const movesOf = ({ moveSuggestions, tenantSpuId, colorId, sizeId }: MoveItem): Move[] =>
  moveSuggestions.map((suggestion) => ({ ...suggestion, tenantSpuId, colorId, sizeId }));

const keyOf = ({ tenantSpuId, colorId, sizeId, shopId }: Move) =>
  [tenantSpuId, colorId, sizeId, shopId].join('_');

function tellLists() {
  EventBus.emit(EventTypes.SYNC_TRANSFERS);
  EventBus.emit(EventTypes.REFRESH_GOODS_INV);
}

const saveKeyFor = (shopId: number) => new SaveKey(`suggested transfer ${shopId}`, tellLists);

/** Sends what rests in this shop to those where it sells: one transfer for each. */
export class MoveGoodsSuggestStore extends SuggestionListStore<MoveItem> {
  readonly ticked = new Ticked<Move>(keyOf);
  private readonly typed = observable.map<string, number>();
  private readonly saveKeys = new Map<number, SaveKey>();

  constructor() {
    super('moveSpu');
    this.cellKey = 'tenantSkuId';
    makeObservable(this, { moves: computed, changeNum: action });
  }

  get ruleTips() {
    return this.rule ? [t('moveRule', { days: this.rule.salesWarningDays })] : [];
  }

  get moves(): Move[] {
    return this.dataSource.flatMap(movesOf);
  }

  executeRequest(params: ListParams) {
    return OperationsSvc.moveSpuList(params) as unknown as Promise<{ data: { rows: MoveItem[] } }>;
  }

  numOf(move: Move) {
    return this.typed.get(keyOf(move)) ?? move.num;
  }

  /** An empty number means the suggested one. */
  changeNum(move: Move, num: number) {
    if (num <= 0) return this.typed.delete(keyOf(move));
    this.typed.set(keyOf(move), num);
    if (!this.ticked.has(move)) this.ticked.toggle(move);
  }

  /** Several shops share what there is. */
  isTooMuch(item: MoveItem) {
    const ticked = movesOf(item).filter((move) => this.ticked.has(move));
    return plus(0, ...ticked.map((move) => this.numOf(move))) > item.stockNum;
  }

  private saveKey(shopId: number) {
    const known = this.saveKeys.get(shopId) ?? saveKeyFor(shopId);
    this.saveKeys.set(shopId, known);
    return known;
  }

  /** Who lost the answer last time hears what became of it. */
  async checkFormer() {
    for (const { id } of stores.commonStore.shops) await this.saveKey(Number(id)).checkFormer();
  }

  /** What has left is no longer ticked, so that after a failure only the rest is sent. */
  async save() {
    const { commonStore, userStore } = stores;
    for (const shopId of new Set(this.ticked.rows.map((move) => move.shopId))) {
      const moves = this.ticked.rows.filter((move) => move.shopId === shopId);
      const billDetails = moves.map((move): Json => {
        const { tenantSpuId, colorId, sizeId } = move;
        return { tenantSpuId, colorId, sizeId, commitNum: this.numOf(move) };
      });
      const transfer = {
        ...{ shopId: commonStore.shopId, otherShopId: shopId, bizDate: DateUtl.currentDate() },
        deliver: userStore.user?.userId,
        totalNum: plus(0, ...billDetails.map(({ commitNum }) => commitNum)),
        billDetails,
      };
      await this.saveKey(shopId).save(
        (hashKey) => BillApiSvc.saveTransfersBill({ jsonParam: { ...transfer, hashKey } }),
        { text: `${t('transfersBill')} ${moves[0].name}` },
      );
      for (const move of moves) this.ticked.toggle(move);
    }
  }
}
