import { randomUUID } from 'node:crypto';
import { beforeAll, expect, test, vi } from 'vitest';
import { annotate } from '../../../server/core/records/record';
import { payByScan } from '../../../server/demo/payByScan';
import { invalidateRecord } from '../../bill/history/finance/invalidateRecord';
import { RechargeBillSrcType } from '../../bill/RechargeBillSrcType';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { CustomerPayRecordsType } from './CustomerPayRecordsType';
import { PayRecordsDetailStore } from './PayRecordsDetailStore';

vi.mock('../../components/popup/asyncConfirmAlert', () => ({
  asyncConfirmAlert: vi.fn().mockResolvedValue(true),
}));
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
let custId: number;

function recharge(main: object = {}, way: object = {}) {
  const [account] = stores.accountsStore.availableAccounts;
  const { shopId } = stores.commonStore;
  const head = {
    hashKey: randomUUID(),
    shopId,
    compId: custId,
    rechargeMoney: 100,
    giftsMoney: 10,
  };
  const payway = { typeId: 1, accountId: account.id, money: 100, payFlag: 1, tallyType: 1, ...way };
  const form = { isPend: '0', main: { ...head, ...main }, payways: [payway] };
  return ask('vx-mdm-payForRechargeMoney', form).val as number;
}

async function open(id: number) {
  const store = new PayRecordsDetailStore(CustomerPayRecordsType.recharge, id);
  await store.load();
  return store;
}

beforeAll(async () => {
  await openTestShop();
  custId = ask('vx-mdm-user-cust-list', { flag: 1, pageSize: 1 }).rows[0].id;
});

test('only money that came online has the icon of its wallet', async () => {
  const icons = async (id: number) =>
    (await open(id)).items.flat().flatMap(({ icon }) => icon ?? []);
  const { rows } = ask('vx-fin-acct-list-by-tenantReal', { shopId: stores.commonStore.shopId });
  const accountId = rows.find(({ chanId }: { chanId: number }) => chanId === 5)?.id;
  const scanned = recharge({}, { typeId: 16384, accountId, payFlag: 0, tallyType: 2 });
  expect(await icons(payByScan(ask, scanned, { kind: 'recharge' }))).toEqual(['Wechat']);
  expect(await icons(recharge())).toEqual([]);
});

test('a payment says what it was, and once it is cancelled it can neither change nor end again', async () => {
  const store = await open(recharge());
  const told = store.items.flat().map(({ value }) => value);
  expect(told).toEqual(expect.arrayContaining(['¥100.00', '¥10.00']));
  expect([store.isOpen, store.editRefusal]).toEqual([true, undefined]);

  await setParameters({ recharge_rule_fixed_money: '1' });
  expect(store.editRefusal).toBe('fixedRechargeRuleNoEdit');
  await setParameters({ recharge_rule_fixed_money: '0' });

  const onCancelled = vi.fn();
  const record = { key: store.billId, compId: custId, isCurrShopDocuments: true };
  await invalidateRecord('recharge', record, onCancelled);
  expect(onCancelled).toHaveBeenCalledTimes(1);
  await store.load();
  expect([store.isCancellation, store.isOpen]).toEqual([true, false]);
});

test.each([
  [RechargeBillSrcType.billedCash, '返现', 'billedCashNoEdit'],
  [RechargeBillSrcType.referralReward, '推荐奖励', 'noEditReferralReward'],
])('gift money that a rule gave says which: %s', async (srcType, name, refusal) => {
  const id = recharge();
  annotate('recharge', id, { srcType }, BOSS);
  const store = await open(id);
  expect([store.items[0][0].value, store.editRefusal]).toEqual([name, refusal]);
});

test('who may not know the suppliers reads neither name nor phone of the one that was paid', async () => {
  const { id: compId, name } = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows[0];
  const [{ id: accountId }] = stores.accountsStore.availableAccounts;
  const id = ask('vx-mdm-payForGiveMoney', { compId, accountId, payMoney: 5 }).val as number;
  const store = new PayRecordsDetailStore(CustomerPayRecordsType.payMoney, id);
  await store.load();
  const party = () => store.items[0].slice(2).map(({ value }) => value);
  expect(party()).toContain(name);
  const may = vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(false);
  expect(party()).toEqual(['***']);
  may.mockRestore();
});
