import { makeObservable, observableRef } from 'mobx';
import { changedLines } from '../../bill/changedLines';
import type {
  ChainTransfer,
  Demand,
  ShopBill,
  ShopBillLine,
} from '../../bill/history/transfers/ShopBill';
import { TransfersApi } from '../../bill/history/transfers/TransfersApi';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { SaveKeys, type SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { operation } from '../../net/operation';
import { ADDRESSED, loadDemand, OWN } from '../requisition/demand';
import type { DetailCell } from './ShopBillDetails';

const invalidateDemand = operation('vx-inv-chain-move-ask-bill-invalid');

type ChainBill = ShopBill & Partial<ChainTransfer> & Partial<Demand>;

const NOT_SENT = 1;
const ENDED = 2;
const RECEIVED = 2;

const DEMAND_LOOKS = {
  edit: ['edit', IconConfigs.billEditRed],
  cancellation: ['cancelBill', IconConfigs.billInvalid],
  onCopy: ['copyBill', IconConfigs.copyRed],
  tomove: ['transposition', IconConfigs.billEditRed],
} as const;

export type DemandOption = keyof typeof DEMAND_LOOKS;

/** A transfer between businesses of a chain, or what one of them asked another for. */
export class ChainTransfersDetailsStore {
  billDetails?: ChainBill = undefined;
  private readonly reads = new NewestRequest();
  private readonly saveKeys = new SaveKeys('demand');

  constructor(
    readonly id: number | string,
    readonly type: number,
    readonly isMoveGoods = false,
    readonly chainUnitId?: number,
  ) {
    makeObservable(this, { billDetails: observableRef });
  }

  get store() {
    const { chainTransfersInHistoryStore, chainTransfersOutHistoryStore } = stores;
    return this.type === TransfersTypes.IN
      ? chainTransfersInHistoryStore
      : chainTransfersOutHistoryStore;
  }

  syncDetail() {
    const { id, chainUnitId, type } = this;
    const request: Promise<ChainBill> = this.isMoveGoods
      ? loadDemand(id, type, chainUnitId)
      : TransfersApi.syncChainBillDetails(id);
    return this.reads.apply(request, (bill) => {
      this.billDetails = bill;
    });
  }

  /** The bill as it is on the screen. */
  get seen() {
    return { id: this.id, ver: this.billDetails?.ver };
  }

  get lines(): ShopBillLine[] {
    return this.billDetails?.details ?? [];
  }

  /** Shows it as it is by now, and tells which goods have another number. */
  async renew() {
    const { lines } = this;
    await this.syncDetail();
    return changedLines(lines, this.lines);
  }

  invalidMoveGoodsBill(seen: SeenRecord) {
    const { chainUnitId } = this;
    return this.saveKeys.save(seen, 'cancel', ({ hashKey }) =>
      invalidateDemand({ jsonParam: { billId: seen.id, seen: [seen], chainUnitId, hashKey } }),
    );
  }

  /** An answered demand says beside what was asked what was sent. */
  get isEnded() {
    return this.isMoveGoods && Number(this.billDetails?.askFlag) === ENDED;
  }

  getMoveGoodsDetailsOptions() {
    const { flag, askFlag, source } = this.billDetails ?? {};
    const isOpen = flag === 1 && askFlag === NOT_SENT;
    const isOwn = this.type === OWN && source === 'ROFA';
    const offers: [DemandOption, boolean][] = [
      ['edit', isOwn && isOpen],
      ['cancellation', isOwn && isOpen],
      ['onCopy', isOwn],
      ['tomove', this.type === ADDRESSED && isOpen],
    ];
    return offers.flatMap(([type, isOffered]) => {
      const [title, iconConfig] = DEMAND_LOOKS[type];
      return isOffered ? { type, title: t(title), iconConfig } : [];
    });
  }

  get transfersNum() {
    const { totalAskNum, totalNum } = this.billDetails ?? {};
    return Number(this.isMoveGoods ? totalAskNum : totalNum) || 0;
  }

  get groups(): DetailCell[][] {
    const bill = this.billDetails;
    if (!bill) return [];
    const { vxCaption = {} } = bill;
    const other: DetailCell[] = [
      ...(Number(bill.flag) === -1 ? [['orderState', t('invalidated')] as DetailCell] : []),
      ['businessTime', DateUtl.dateText(bill.proDate || bill.bizDate)],
      ['remark', bill.rem],
    ];
    if (this.isMoveGoods) {
      const hasAnswer = this.isEnded && this.type === ADDRESSED;
      return [
        [
          ['billNo', bill.billNo],
          ...(hasAnswer ? [['storageOutBillNo', bill.moveOutBillNo || '--'] as DetailCell] : []),
          ['targetShop', bill.targetShopName || vxCaption.targetShopId],
          ['demandShop', bill.shopName || vxCaption.shopId],
          ['operator', vxCaption.ownerId],
          ['demandedState', vxCaption.askFlag],
        ],
        other,
      ];
    }
    const isIncoming = this.type === TransfersTypes.IN;
    const people: DetailCell[] = isIncoming
      ? bill.inOutFlag === RECEIVED
        ? [['receiver', bill.ownerName]]
        : []
      : [['operator', bill.ownerName]];
    return [
      [
        ['billNo', bill.billNo],
        ['transferOutShop', bill.outShopName],
        ['transferInShop', bill.inShopName],
        ...people,
        ['transfersStatus', vxCaption.inOutFlag],
      ],
      other,
    ];
  }
}
