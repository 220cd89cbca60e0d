import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { BillQueryApi } from '../../bill/history/BillQueryApi';
import { plus } from '../../core/numbers/DecimalMath';
import type { GoodsItem } from '../../db/GoodsItem';
import { type GoodsLine, GoodsSvc } from '../../db/GoodsSvc';
import { PrintManager } from '../PrintManager';
import { ChosenLabels } from './ChosenLabels';
import { loadTagSettings } from './tagSettings';

export interface LabelGoods {
  /** Styles, joined by ",". */
  SPUID?: string;
  /** How many labels each colour and size gets, by style, colour and size id joined by "_". */
  details?: Record<string, number>;
  /** Purchases whose goods get labels, joined by ",". */
  billIds?: string | number;
}

const idsOf = (ids: string | number = '') => String(ids).split(',').filter(Boolean).map(Number);

/** The pieces of all purchases together, by colour and size. */
async function goodsOfPurchases(ids: number[]) {
  const bills = await Promise.all(
    ids.map((id) => BillQueryApi.loadOrderDetail({ id, isPend: 0, wrapper: true })),
  );
  const numbers: Record<string, number> = {};
  for (const { tenantSpuId, colorId, sizeId, num } of bills.flatMap(
    ({ data }) => data.details ?? [],
  )) {
    const key = [tenantSpuId, colorId, sizeId].join('_');
    numbers[key] = plus(numbers[key] ?? 0, num);
  }
  return numbers;
}

function toLine(key: string): GoodsLine {
  const [tenantSpuId, colorId, sizeId] = key.split('_');
  return { tenantSpuId, colorId, sizeId };
}

/** The colours and sizes of some styles or bills, with as many labels as there were pieces. */
export class SkuTagPrintStore {
  dataSource: GoodsItem[] = [];
  readonly chosen = new ChosenLabels();

  constructor(private readonly goods: LabelGoods) {
    makeAutoObservable<SkuTagPrintStore, 'goods'>(this, {
      dataSource: observableRef,
      goods: false,
      chosen: false,
    });
  }

  get isAllSelected() {
    return this.chosen.hasAll(this.dataSource);
  }

  toggleSelectAll() {
    this.chosen.toggleAll(this.dataSource);
  }

  async load() {
    const { SPUID, details, billIds } = this.goods;
    const [numbers] = await Promise.all([
      billIds ? goodsOfPurchases(idsOf(billIds)) : (details ?? {}),
      loadTagSettings(),
    ]);
    const keys = Object.keys(numbers);
    const rows = keys.length
      ? await GoodsSvc.batchFetchGoodsItem(keys.map(toLine))
      : (await Promise.all(idsOf(SPUID).map((id) => GoodsSvc.fetchGoodsItemsWithID(id)))).flat();
    await GoodsSvc.fetchBarcodeOfItems(rows);
    const stock = this.chosen.stock.load(rows);
    // Whoever ticks a row then gets its number.
    if (PrintManager.shared().tagPrintByStockNum) await stock;
    runInAction(() => {
      this.dataSource = rows;
      for (const row of rows) {
        // A returned piece needs no label.
        if (numbers[row.key] > 0) this.chosen.setNumber(row, Math.ceil(numbers[row.key]));
      }
    });
  }
}
