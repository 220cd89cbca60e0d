import { expect, test } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { minus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillModel } from '../editor/BillModel';
import { RoundMode } from '../RoundMode';
import { ask, openTestShop, setParameters } from '../testShop';

const [None, Round, Ceil, Floor, FiveCents, TenCents] = Object.values(RoundMode).map(String);

test.each([
  ['bills', { sales_roundoff_mode: Round }, 94.5],
  ['bills up', { sales_roundoff_mode: Ceil }, 94.5],
  ['bills down', { sales_roundoff_mode: Floor }, 94.5],
  ['bills to the smallest coin', { sales_roundoff_mode: FiveCents }, 94.55],
  ['bills to ten cents', { sales_roundoff_mode: TenCents }, 94.56],
  ['lines', { sales_detail_roundoff_mode: Round }, 94.5],
  ['prices', { sales_price_roundoff_mode: Round }, 94.5],
])(
  'two pieces bring one by one what they cost where the shop rounds its %s',
  async (_what, rounding, price) => {
    const store = await openTestShop();
    await setParameters({
      rofa_return_price_mode: '1',
      sales_roundoff_mode: None,
      sales_detail_roundoff_mode: None,
      sales_price_roundoff_mode: None,
      ...rounding,
    });
    const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
    const [plain] = found.filter(({ special, priceBySku }) => !special && !priceBySku);
    const { val: id } = ask('vx-mdm-saveCustomer', { userName: '老顾客' });
    const accounts = stores.accountsStore.availableAccounts;
    const money = () => accounts.reduce((sum, account) => sum + total('account', account.id), 0);

    async function trade(num: number) {
      store.reset();
      await store.buyer.choose({ id, name: '老顾客' });
      await store.addDetailItem(GoodsItem.copy(plain, { price1: price }), num);
      const [line] = store.detailItems;
      if (num > 0) line.realPrice = price;
      else await store.prices.loadReturnPrice(line);
      await store.promotions.match();
      store.setPayAccounts();
      return (await store.save()).data.val;
    }

    const before = money();
    await trade(2);
    await trade(-1);
    const last = await trade(-1);
    expect(minus(money(), before)).toBe(0);

    // Who only changes its remark leaves the money as it is.
    const saved = ask('vx-rofa-getBillFull', { id: last });
    const bill = new BillModel(saved.main);
    bill.applyDetail(saved);
    store.reset();
    await store.loadEditor(bill, 'edit');
    expect(-store.totalMoney).toBe(saved.main.totalMoney);
  },
);
