import { makeAutoObservable } from 'mobx';
import { BillDetailsSvc } from '../../bill/details/BillDetailsSvc';
import type { BillFullLine, BillFullRecord, SoldPieces } from '../../bill/details/BillFullRecord';
import { goodsKeyOf } from '../../bill/editor/styleMap';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { variantText } from '../../core/texts/variantText';
import { operation } from '../../net/operation';

const handOut = operation('vx-rofa-salesbill-handOut');

/** One colour and size, with what of it goes out now. */
export interface DeliverySku extends Omit<SoldPieces, 'num'> {
  specs: string;
  unDeliveryNum: number;
  deliveryNum: number;
}

/** A style of a saved sale, with what of it goes out now. */
export interface DeliveryGoods extends BillFullLine {
  dresCode: string;
  providerName?: string;
  unitName?: string;
  unDeliveryNum: number;
  deliveryNum: number;
  isOpen: boolean;
  skus: DeliverySku[];
}

/** Which goods of a saved sale its customer takes along now, and how many of each. */
export class SaleBillDeliveryStore {
  billGoodsDetailInfo: DeliveryGoods[] = [];
  /** Nobody is known to whom the goods could be sent. */
  isWithoutCustomer = false;
  /** The sale as it was read last: whoever hands out its goods goes by what he saw. */
  private ver?: number = undefined;
  private readonly loads = new NewestRequest();
  private readonly saveKey: SaveKey;

  constructor(private readonly billId: number) {
    this.saveKey = new SaveKey(`goods handed out ${billId}`, () =>
      EventBus.emit(EventTypes.SYNC_SALE),
    );
    makeAutoObservable<this, 'billId' | 'loads' | 'saveKey'>(this, {
      billId: false,
      loads: false,
      saveKey: false,
    });
  }

  /** What was counted before stays, as far as it can still go out. */
  load() {
    return this.loads.apply(BillDetailsSvc.load(this.billId), (sale) => {
      const counted = new Map(this.counted.map((sku) => [goodsKeyOf(sku), sku.deliveryNum]));
      this.ver = sale.main.ver;
      this.isWithoutCustomer = !(sale.main.compId > 0);
      this.billGoodsDetailInfo = goodsOf(sale);
      for (const item of this.billGoodsDetailInfo) {
        for (const sku of item.skus) {
          sku.deliveryNum = Math.min(counted.get(goodsKeyOf(sku)) ?? 0, sku.unDeliveryNum);
        }
        sumUp(item);
        item.isOpen = item.deliveryNum > 0;
      }
    });
  }

  /** Rejects with a word for whoever lost the answer the last time. */
  checkFormer() {
    return this.saveKey.checkFormer();
  }

  private get counted() {
    const skus = this.billGoodsDetailInfo.flatMap((item) => item.skus);
    return skus.filter(({ deliveryNum }) => deliveryNum > 0);
  }

  get totalNum() {
    return plus(0, ...this.billGoodsDetailInfo.map(({ deliveryNum }) => deliveryNum));
  }

  get openNum() {
    return plus(0, ...this.billGoodsDetailInfo.map(({ unDeliveryNum }) => unDeliveryNum));
  }

  get haveDeliveryAll() {
    return this.billGoodsDetailInfo.every(({ isOpen, deliveryNum, unDeliveryNum }) => {
      return isOpen && deliveryNum === unDeliveryNum;
    });
  }

  switchLinesDelivery(lines: readonly Pick<DeliveryGoods, 'dresCode'>[], close: boolean) {
    const codes = new Set(lines.map(({ dresCode }) => dresCode));
    for (const item of this.billGoodsDetailInfo) if (codes.has(item.dresCode)) open(item, !close);
  }

  switchDeliverAll() {
    const isOpen = !this.haveDeliveryAll;
    for (const item of this.billGoodsDetailInfo) open(item, isOpen);
  }

  setNum(item: DeliveryGoods, sku: DeliverySku, num: number) {
    if (num > sku.unDeliveryNum) throw new Error(t('exceededMaximumNumberOfShipments'));
    sku.deliveryNum = num;
    sumUp(item);
  }

  async save() {
    const { billId: id, ver, counted, totalNum } = this;
    const goods = counted.map(({ tenantSpuId, colorId, sizeId, deliveryNum }) => {
      return { tenantSpuId, colorId, sizeId, num: deliveryNum };
    });
    await asSeen(
      () =>
        this.saveKey.save((hashKey) => handOut({ jsonParam: { id, ver, goods, hashKey } }), {
          text: `${t('handOutGoods')} ${piecesText(totalNum)}`,
        }),
      () => this.load(),
    );
    this.dispose();
  }

  dispose() {
    this.loads.drop();
    this.billGoodsDetailInfo = [];
  }
}

function open(item: DeliveryGoods, isOpen: boolean) {
  item.isOpen = isOpen;
  for (const sku of item.skus) sku.deliveryNum = isOpen ? sku.unDeliveryNum : 0;
  sumUp(item);
}

function sumUp(item: DeliveryGoods) {
  item.deliveryNum = plus(0, ...item.skus.map(({ deliveryNum }) => deliveryNum));
}

/** What is still to be handed out of a sale, by style. */
function goodsOf({ details = [], goodsToHandOut = [] }: BillFullRecord): DeliveryGoods[] {
  const styles = new Set(goodsToHandOut.map(({ tenantSpuId }) => tenantSpuId));
  return Array.from(styles, (id) => {
    const pieces = goodsToHandOut.filter(({ tenantSpuId }) => tenantSpuId === id);
    const lines = details.filter(({ tenantSpuId, num }) => tenantSpuId === id && num > 0);
    const [{ vxCaption, ...first }] = lines;
    const specs = new Map(lines.map((line) => [goodsKeyOf(line), specsOf(line)]));
    return {
      ...first,
      dresCode: first.dresCode ?? '',
      providerName: vxCaption?.suppId,
      unitName: vxCaption?.unit,
      num: plus(0, ...lines.map(({ num }) => num)),
      money: plus(0, ...lines.map(({ money }) => money)),
      unDeliveryNum: plus(0, ...pieces.map(({ num }) => num)),
      deliveryNum: 0,
      isOpen: false,
      skus: pieces.map(({ num, ...sku }) => ({
        ...sku,
        specs: specs.get(goodsKeyOf(sku)) ?? '',
        unDeliveryNum: num,
        deliveryNum: 0,
      })),
    };
  });
}

const specsOf = ({ vxCaption }: BillFullLine) => variantText(vxCaption?.colorId, vxCaption?.sizeId);
