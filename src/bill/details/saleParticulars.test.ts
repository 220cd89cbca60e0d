import { beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { dateText } from '../../../server/core/records/record';
import { stores } from '../../core/stores';
import { ask, openTestShop, removeAll } from '../testShop';
import { editBill } from './editBill';
import { SaleBillDetailsStore } from './SaleBillDetailsStore';
import { SaleParticularsStore } from './SaleParticularsStore';

const FORMER = 102;
let compId: number;

beforeAll(async () => {
  await openTestShop();
  removeAll('activity');
  compId = ask('vx-mdm-saveCustomer', { userName: '付完才报手机号' }).val;
});

/** Two pieces for 100, of which an offer takes 30 off; nobody knows who has bought them. */
async function sellInOffer(hashKey: string) {
  const startDate = `${dateText()} 00:00:00`;
  const endDate = `${dateText()} 23:59:59`;
  const { val: actId } = ask('vx-act-saveFull', {
    actName: '满200减30',
    ruleType: 2,
    shopIds: '-1',
    spuRange: 1,
    startDate,
    endDate,
    execVal: { execType: 22, execOther: [{ num: '200', value: '30' }] },
  });
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const accountId = stores.accountsStore.availableAccounts[0].id;
  const { val } = ask('vx-rofa-saveBill', {
    isPend: 0,
    actIds: [actId],
    details: [{ tenantSpuId, colorId, sizeId, num: 2, price: 100, realPrice: 100, money: 200 }],
    payways: [{ typeId: 1, accountId, money: 170, payFlag: 1, tallyType: 1 }],
    main: {
      hashKey,
      shopId: stores.commonStore.shopId,
      compId: 0,
      ownerId: FORMER,
      totalMoney: 170,
    },
  });
  return { id: val as number, actId };
}

test('who says her number just after she has paid has her points, though the sale had an offer', async () => {
  const { id, actId } = await sellInOffer('no name yet');
  const details = new SaleBillDetailsStore(id);
  await details.load();
  const navigate = vi.fn();
  await editBill(details, { navigate } as never);
  expect(navigate).toHaveBeenCalledWith('SaleParticularsScreen', { details });

  const staying = () => ({
    goods: details.details.map(({ num, realPrice, money }) => [num, realPrice, money]),
    money: [details.main?.totalMoney, details.fin?.payMoney, details.billItem?.acts],
  });
  const former = staying();
  // The offer ends before anybody corrects the sale.
  ask('vx-act-disable', { id: actId });
  const page = new SaleParticularsStore(details);
  await page.load();
  expect(page.hasChanges).toBe(false);
  page.choose({ id: compId, name: '付完才报手机号' });
  await page.save();
  await details.load();
  expect(staying()).toEqual(former);
  expect([details.main?.compId, details.main?.ownerId]).toEqual([compId, FORMER]);
  expect([total('score', compId), total('balance', compId)]).toEqual([details.main?.score, 0]);
  expect(details.main?.score).toBeGreaterThan(0);
});

test('who can’t change a sale because of its coupon is told where he cancels and copies it', async () => {
  const details = new SaleBillDetailsStore((await sellInOffer('with a coupon')).id);
  await details.load();
  Object.assign(details.billItem ?? {}, { acts: [], coups: [{ coupId: 1 }] });
  await expect(editBill(details, { navigate: vi.fn() } as never)).rejects.toThrow(
    '请在“更多”中作废后复制',
  );
});
