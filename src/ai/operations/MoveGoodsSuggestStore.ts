import { action, computed, makeObservable, observable } from 'mobx';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { ALREADY_SAVED } from '../../net/alreadySaved';
import type { KZError } from '../../net/KZError';
import { type MoveItem, OperationsSvc, type Sku, type Suggestion } from './OperationsSvc';
import { SuggestionListStore } from './SuggestionListStore';

/** Some pieces of a colour and size for one of the shops. */
export interface Move extends Sku, Suggestion {
  /** What there is of it here. */
  stockNum: number;
}

export const movesOf = ({ moveSuggestions, ...item }: MoveItem): Move[] => {
  const { tenantSpuId, colorId, sizeId, stockNum } = item;
  return moveSuggestions.map((move) => ({ ...move, tenantSpuId, colorId, sizeId, stockNum }));
};

const skuKey = ({ tenantSpuId, colorId, sizeId }: Sku) => [tenantSpuId, colorId, sizeId].join('_');

const keyOf = (move: Move) => [skuKey(move), move.shopId].join('_');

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
    makeObservable<this, 'sent' | 'finish'>(this, {
      moves: computed,
      sent: computed,
      changeNum: action,
      finish: action,
    });
  }

  get ruleTips() {
    return this.rule ? [t('moveRule', { days: this.rule.salesWarningDays })] : [];
  }

  get moves(): Move[] {
    return this.dataSource.flatMap(movesOf);
  }

  executeRequest(params: ListParams) {
    return OperationsSvc.moveSpuList(params);
  }

  /** What is ticked is sent as it is shown now. */
  override dealResponse(response: ListResponse<MoveItem>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    for (const move of this.moves) this.ticked.renew(move);
  }

  numOf(move: Move) {
    return this.typed.get(keyOf(move)) ?? move.num;
  }

  /** An empty number means the suggested one. */
  changeNum(move: Move, num: number) {
    if (num <= 0) return this.typed.delete(keyOf(move));
    this.typed.set(keyOf(move), num);
    this.ticked.type(move, num);
  }

  /** How much of each colour and size is ticked: several shops share what there is. */
  private get sent() {
    const sent = new Map<string, number>();
    for (const move of this.ticked.rows) {
      const key = skuKey(move);
      sent.set(key, plus(sent.get(key) ?? 0, this.numOf(move)));
    }
    return sent;
  }

  isTooMuch(sku: Sku & { stockNum: number }) {
    return (this.sent.get(skuKey(sku)) ?? 0) > sku.stockNum;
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

  private finish(moves: readonly Move[]) {
    for (const move of moves) {
      this.ticked.toggle(move);
      this.typed.delete(keyOf(move));
    }
  }

  /** What has left is no longer ticked, so that after a failure only the rest is sent. */
  async save() {
    const { commonStore, userStore } = stores;
    const tooMuch = this.ticked.rows.find((move) => this.isTooMuch(move));
    if (tooMuch) throw new Error(t('moreThanInStock', { num: tooMuch.stockNum }));
    for (const shopId of new Set(this.ticked.rows.map((move) => move.shopId))) {
      const moves = this.ticked.rows.filter((move) => move.shopId === shopId);
      const billDetails = moves.map((move) => {
        const { tenantSpuId, colorId, sizeId } = move;
        return { tenantSpuId, colorId, sizeId, commitNum: this.numOf(move) };
      });
      const transfer = {
        shopId: commonStore.shopId,
        otherShopId: shopId,
        bizDate: DateUtl.currentDate(),
        deliver: userStore.user?.userId,
        totalNum: plus(0, ...billDetails.map(({ commitNum }) => commitNum)),
        billDetails,
        fromSuggestion: true,
      };
      try {
        await this.saveKey(shopId).save(
          (hashKey) => BillApiSvc.saveTransfersBill({ jsonParam: { ...transfer, hashKey } }),
          { text: `${t('transfersBill')} ${moves[0].name}` },
        );
        this.finish(moves);
      } catch (error) {
        const { errorCode, extErrorInfo } = error as KZError;
        // What another window has sent meanwhile isn't sent again.
        const { outdated = [] } = extErrorInfo?.data ?? {};
        const isDone = (move: Move) =>
          errorCode === ALREADY_SAVED || outdated.includes(skuKey(move));
        this.finish(moves.filter(isDone));
        throw error;
      }
    }
  }
}
