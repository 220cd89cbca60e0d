import { runInAction } from 'mobx';
import { BillType } from '../bill/BillType';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { minus } from '../core/numbers/DecimalMath';
import { stores } from '../core/stores';
import { DictSvc } from '../db/DictSvc';
import { ProviderQuery } from '../db/ProviderQuery';
import { scannedGoods } from '../devices/scannedGoods';
import { GoodsEditStore } from '../goods/editor/GoodsEditStore';
import { skuPriceKey } from '../goods/editor/skuKey';
import {
  GoodsInventoryManagerStore,
  type GoodsInventoryParams,
} from '../goods/editor/stock/GoodsInventoryManagerStore';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { COLOR, SIZES } from './openDay';
import { codeOf, type Size, type Till } from './openTill';

// What an owner does with goods beside the till, each time as its page does it.

type Pieces = Partial<Record<Size, number>>;

const sizesOf = (pieces: object) => Object.keys(pieces) as Size[];

async function specsNamed(kind: 'color' | 'size', codes: number[]) {
  const entries = await DictSvc.getItems(kind);
  return codes.map((code) => {
    const { codeValue, codeName } = entries.find((entry) => Number(entry.codeValue) === code) ?? {};
    if (!codeValue || !codeName) throw new Error(`No ${kind} ${code}`);
    return { codeValue, codeName, name: codeName };
  });
}

interface Entered {
  price?: number;
  cost?: number;
  /** So many of each size. */
  pieces?: number;
  /** Goods whose copy they are. */
  copyOf?: string;
}

/** New goods are entered, in S and L. */
export async function enter(till: Till, name: string, { price, cost, pieces, copyOf }: Entered) {
  const store = new GoodsEditStore({ type: 'add', goodsId: copyOf && till.shop.goods[copyOf] });
  await store.load();
  const [colors, sizes] = [
    await specsNamed('color', [COLOR]),
    await specsNamed('size', Object.values(SIZES)),
  ];
  store.changeProperty('name', name);
  store.changeProperty('code', name);
  runInAction(() => {
    store.changeProperty('enableColorSize', true);
    Object.assign(store, { colors, sizes });
    for (const [size, sizeId] of Object.entries(SIZES)) {
      const sku = { colorId: COLOR, sizeId };
      store.barCodes.set(`${COLOR}_${sizeId}`, { ...sku, barcode: codeOf(name, size as Size) });
    }
  });
  if (cost !== undefined) store.changeProperty('purPrice', cost);
  await store.prices.settled();
  if (price !== undefined) {
    store.changeProperty('stdprice1', price);
    store.prices.commonCalPrice('stdprice1', price);
  }
  if (pieces) {
    const data = Object.values(SIZES).map((sizeId) => ({
      colorId: COLOR,
      sizeId,
      stockNum: pieces,
    }));
    await store.stock.refreshInv({ spuId: '', data });
  }
  till.shop.goods[name] = (await store.saving.save()).val;
  store.dispose();
  await till.synchronise();
}

/** Goods are opened in their editor, changed, and saved; whoever is asked agrees. */
export async function edit(till: Till, goods: string, change: (store: GoodsEditStore) => unknown) {
  const store = new GoodsEditStore({ type: 'edit', goodsId: till.shop.goods[goods] });
  await store.load();
  await change(store);
  await store.saving.save().catch(() => {
    store.saving.confirmDeleteHasStockSpec = true;
    return store.saving.save();
  });
  store.dispose();
  await till.synchronise();
}

/** The goods cost another price from now on, or one size of them alone. */
export const reprice = (
  till: Till,
  goods: string,
  price: number,
  size?: Size,
  field = 'stdprice1',
) =>
  edit(till, goods, async (store) => {
    if (size) {
      store.changeProperty('priceBySku', true);
      const own = Number(store.getPropertyFormValue(field));
      for (const each of sizesOf(SIZES)) {
        const sku = { colorId: COLOR, sizeId: SIZES[each] };
        store.stashPrices.set(skuPriceKey('stdprice1', sku), each === size ? price : own);
        const follows = await store.prices.pricesFrom('stdprice1', each === size ? price : own);
        for (const [key, value] of Object.entries(follows))
          store.stashPrices.set(skuPriceKey(key as 'stdprice2', sku), value);
      }
      return;
    }
    store.changeProperty(field, price);
    store.prices.commonCalPrice(field, price);
  });

export const setSizes = (till: Till, goods: string, codes: number[]) =>
  edit(till, goods, async (store) => {
    const sizes = await specsNamed('size', codes);
    runInAction(() => {
      store.sizes = sizes;
    });
  });

export const setColor = (till: Till, goods: string, code: number) =>
  edit(till, goods, async (store) => {
    const colors = await specsNamed('color', [code]);
    runInAction(() => {
      store.colors = colors;
    });
  });

/** Somebody says on the goods' page how many there are of each size. */
export async function count(till: Till, goods: string, pieces: Pieces) {
  const store = new GoodsEditStore({ type: 'edit', goodsId: till.shop.goods[goods] });
  await store.load();
  const { colors, sizes } = store;
  const params: GoodsInventoryParams = {
    tenantSpuId: till.shop.goods[goods],
    type: 'edit',
    colors,
    sizes,
    inventoryList: store.stock.rows,
    defaultColors: store.originalData?.spuCommonDto.colorIds,
    defaultSizes: store.originalData?.spuCommonDto.sizeIds,
  };
  const page = new GoodsInventoryManagerStore(params);
  for (const size of sizesOf(pieces)) {
    const row = sizes.find(({ codeValue }) => codeValue === SIZES[size]);
    page.numbers.change(Number(pieces[size]), colors[0], row);
  }
  await page.save();
  store.dispose();
}

interface Bought {
  /** Else they cost what their card says. */
  cost?: number;
  /** Lee is owed it. */
  onCredit?: boolean;
  /** He lets so much off. */
  off?: number;
}

/** Goods come from Lee, who is paid in cash. */
export async function buy(
  till: Till,
  goods: string,
  pieces: Pieces,
  { cost, onCredit = false, off = 0 }: Bought = {},
) {
  const store = new PurchaseEditorStore();
  stores.purchaseEditorStore = store;
  await store.loadEditor(null);
  const lee = (await ProviderQuery.getProviderItems()).find(({ name }) => name === 'Lee');
  if (!lee) throw new Error('No Lee');
  store.setSupplier({ ...lee });
  for (const size of sizesOf(pieces)) {
    const item = await scannedGoods.find(codeOf(goods, size));
    if (!item) throw new Error(`No ${goods} ${size}`);
    await store.addDetailItem(item, pieces[size]);
  }
  if (cost !== undefined) {
    runInAction(() => {
      for (const line of store.detailItems) line.agreePrice(cost);
    });
  }
  const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
  await page.refresh();
  const refusal = off ? page.checkFavorMoney(off) : undefined;
  if (refusal) till.refused.push(refusal);
  else if (off) page.changeFavorMoney(String(off));
  if (onCredit) store.accounts.payNothing();
  const saved = await page.onPayingConfirm();
  page.close();
  if (!saved) throw new Error('Not bought');
  till.said = minus(till.said, Number(saved.data.totalSum));
  return Number(saved.data.val);
}
