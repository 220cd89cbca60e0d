import { expect, test } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { answerWith, ask, openTestShop } from '../../bill/testShop';
import { SVIPRankRecordDetailStore } from './SVIPRankRecordDetailStore';

test('whoever gets the money for a membership back keeps nothing of what it had brought, unless the shop says so', async () => {
  await openTestShop();
  answerWith('今天');
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '年卡会员' });
  const benefits = { discount: 0.9, score: 200, giftMoney: 20 };
  const rank = { name: '年卡', price: 299, effectiveMonths: 12, benefits };
  const { val: svipId } = ask('vx-rofa-svip-save', rank);
  const [{ id: accountId }] = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const { val: id } = ask('vx-rofa-svipBill-saveBill', {
    main: { hashKey: 'rank', compId, svipId, price: 299, shopId: 11 },
    payways: [{ typeId: 1, accountId, money: 299, payFlag: 1, tallyType: 1 }],
  });
  const has = () => [total('score', compId), total('gift', compId)];
  expect(has()).toEqual([200, 20]);
  const store = new SVIPRankRecordDetailStore(id);
  await store.initialLoad();
  expect(store.benefits).toBe('赠送积分 200、赠送金 ¥20.00');
  await store.deleteBill(store.seen);
  expect(has()).toEqual([0, 0]);
});
