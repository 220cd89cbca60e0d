import { makeObservable, observableRef } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKeys, type SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { type AskedLine, AskState, type UpstreamAsk, upstreamAskApi } from './upstreamAskApi';

export interface AskedGoods {
  key: string;
  line: AskedLine;
  lines: AskedLine[];
  num: number;
  sentNum: number;
}

const tellLists = () => EventBus.emit(EventTypes.APPLY_GOODS_BILL_SUCCESS);

/** One request to an upstream. */
export class ChainAskGoodsDetailsStore {
  bill?: UpstreamAsk = undefined;
  private readonly reads = new NewestRequest();
  private readonly saveKeys = new SaveKeys('ask', tellLists);

  constructor(readonly id: number | string) {
    makeObservable(this, { bill: observableRef });
  }

  syncDetail() {
    const request = upstreamAskApi.load({ wrapper: true, jsonParam: { id: this.id } });
    return this.reads.apply(request, ({ data }) => {
      this.bill = data;
    });
  }

  get totalNum() {
    return this.bill?.totalNum;
  }

  get goods(): AskedGoods[] {
    const styles = new Map<number, AskedLine[]>();
    for (const line of this.bill?.details ?? []) {
      styles.set(line.tenantSpuId, [...(styles.get(line.tenantSpuId) ?? []), line]);
    }
    return [...styles].map(([id, lines]) => ({
      key: String(id),
      line: lines[0],
      lines,
      num: plus(0, ...lines.map(({ num }) => num)),
      sentNum: plus(0, ...lines.map(({ sentNum = 0 }) => sentNum)),
    }));
  }

  get isAnswered() {
    return this.bill?.askFlag === AskState.answered;
  }

  /** Until the upstream has answered it. */
  private get isOpen() {
    const { flag, askFlag, shopId } = this.bill ?? {};
    const isOwn = shopId === stores.commonStore.shopId;
    return flag === 1 && askFlag === AskState.open && isOwn;
  }

  get editable() {
    return this.isOpen && PermissionSvc.hasPermission(Features.apply.add);
  }

  get revocable() {
    return this.editable;
  }

  get seen() {
    return { id: this.id, ver: this.bill?.ver };
  }

  cancel(seen: SeenRecord) {
    return asSeen(
      () => this.saveKeys.save(seen, 'cancel', (jsonParam) => upstreamAskApi.cancel({ jsonParam })),
      () => this.syncDetail(),
    );
  }
}
