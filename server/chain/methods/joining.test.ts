/*
 * Plays the joining of chains and the linking to wholesalers from both sides. The owner's side
 * goes through the methods as a phone would call them, while the head office answers by direct
 * calls with its own session. The shop is opened anew before each test, so a test may change
 * records freely, but within one test the steps build on each other. Many calls are made twice on
 * purpose, because a phone that lost the answer sends its request again.
 */
import { afterAll, beforeEach, expect, test } from 'vitest';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { param, saveParam, tenantOf } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { insert, records, update } from '../../core/records/record';
import { bindSupplier, bookReceipt } from '../../purchase/receipts';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { connectIds } from '../connecting';
import { distributionsOf } from '../distribution';
import { answerJoinRequest, invite, requestsFor, supplyingUnits } from '../membership';

/**
 * For looking into records and calling functions directly; requests through `boss` carry a login
 * of their own.
 */
const BOSS: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
/**
 * The head office is unit 4, the one that CHAIN's code names and whose requests `requestsFor(4)`
 * reads.
 */
const OFFICE = { ...BOSS, unitId: 4, shopId: 41, userId: 401 };
const CHAIN = { chainUniCode: 'QL1004' };

let boss: ReturnType<typeof logIn>;

beforeEach(() => {
  openTestShop();
  boss = logIn();
  // Invitations are held back from beginners until the first sale. Without this the tests that
  // expect an invitation would get an empty answer.
  saveParam('user', BOSS.userId, 'rofa_need_beginner_task', '0', BOSS);
});
afterAll(closeTestShop);

/**
 * Asked afresh at each call, so that it shows the state after the latest step.
 */
const chain = () => boss.ask('vx-rofa-chain-joinedChain-list').rows[0];
const idsOf = (shops: Form[]) => shops.map(({ shopId }) => shopId);
const isChainShop = (shopId: number) => boss.ask('vx-rofa-chain-shop-isChainShop', { shopId }).val;
const titles = () => records('message', { userId: 101 }, BOSS).map(({ title }) => title);

test('a shop waits for the head office, and joins under the name that it gave', () => {
  // Shop 11 is in the chain already, which leaves 12 as the one that can still join.
  const offered = boss.ask('vx-rofa-chain-shop-list', { ...CHAIN, joinedFlag: -1 }).rows;
  expect(idsOf(offered)).toEqual([12]);
  expect(boss.ask('vx-rofa-chain-already-apply', CHAIN).val).toBe(false);

  // Shop 21 isn't the owner's and 11 has joined, so both are dropped silently and the request
  // holds 12 alone, under the new name.
  const shops = [{ ...offered[0], shopName: '万象城旗舰店' }, { shopId: 21 }, { shopId: 11 }];
  boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops });
  // The answer was lost.
  boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops });
  // The repeated call renewed the waiting request instead of adding a second one.
  expect(idsOf(chain().waitJoinShops)).toEqual([12]);
  expect(boss.ask('vx-rofa-chain-already-apply', CHAIN).val).toBe(true);
  expect(isChainShop(12)).toBe(false);

  const requests = requestsFor(4);
  expect(requests).toHaveLength(1);
  answerJoinRequest(requests[0], true, OFFICE);
  expect(chain()).toMatchObject({
    joinedShops: [{ shopId: 11 }, { shopId: 12 }],
    waitJoinShops: [],
  });
  expect(isChainShop(12)).toBe(true);
  // The office keeps the shop as a customer, under a name that ends in the one given in the
  // request and not in the shop's own.
  expect(records('sc_user_cust', { buyerShopId: 12 }, OFFICE)[0].userName).toBe(
    '木子服饰万象城旗舰店',
  );
  expect(titles()).toContain('已加入连锁');
});

test('a head office that says no leaves the shop outside, and it can ask again', () => {
  const shops = [{ shopId: 12 }];
  boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops });
  answerJoinRequest(requestsFor(4)[0], false, OFFICE);
  expect(isChainShop(12)).toBe(false);
  expect(titles()).toContain('加入连锁未通过');
  // A refused request is closed, so this opens a new one.
  boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops });
  // Nobody else is meant any more.
  boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops: [] });
  // An empty list without `withdrawnIds` takes back whatever waited; the request is closed and not
  // refused as empty.
  expect(requestsFor(4)).toEqual([]);
});

test('the owner hears of an invitation until he has answered it, and is linked once he agrees', () => {
  const { id, name } = boss.ask('vx-rofa-chain-invite-get');
  expect(name).toBe('暖绒针织批发');
  // Whoever isn't invited gets an empty answer and no refusal, since a phone may ask this for any
  // user.
  expect(logIn('13800000002').ask('vx-rofa-chain-invite-get')).toEqual({});
  // Putting off is known to the phone alone: the invitation stays open and is merely skipped in
  // this answer.
  expect(boss.ask('vx-rofa-chain-invite-get', { exceptIds: [id] })).toEqual({});

  boss.ask('vx-rofa-chain-invite-answer', { id, isAccepted: 1 });
  boss.ask('vx-rofa-chain-invite-answer', { id, isAccepted: 1 });
  // Repeating the same answer is accepted, but the opposite one comes too late.
  expect(boss.post('vx-rofa-chain-invite-answer', { id, isAccepted: 0 }).msg).toBe('该邀请已处理');
  const links = boss.ask('vx-rofa-chain-link-list').rows;
  expect(links.map(({ chainOrgName }: Form) => chainOrgName)).toEqual(['锦绣服饰批发', name]);
  expect(boss.ask('vx-rofa-chain-invite-get')).toEqual({});
});

test('a head office that invited the business admits its shops at once', () => {
  const { id } = boss.ask('vx-rofa-chain-invite-get');
  // Declined to clear the way: the oldest waiting invitation is offered first, and the next one
  // should be the head office's.
  boss.ask('vx-rofa-chain-invite-answer', { id, isAccepted: 0 });
  invite(4, BOSS);
  const invitation = boss.ask('vx-rofa-chain-invite-get');
  boss.ask('vx-rofa-chain-invite-answer', { id: invitation.id, isAccepted: 1 });
  // Agreeing to a head office brings in no shop by itself; the owner still has to name them.
  expect(isChainShop(12)).toBe(false);
  const joined = boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops: [{ shopId: 12 }] });
  expect(joined).toMatchObject({ isJoined: true });
  // Shop 12 has joined by now, so nothing is left to ask for. The answer still says joined, as the
  // lost one did.
  const again = boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops: [{ shopId: 12 }] });
  expect(again).toMatchObject({ isJoined: true });
  expect(isChainShop(12)).toBe(true);
});

test('what one phone asks for isn’t taken back by another that didn’t know of it', () => {
  insert('shop', { id: 13, name: '城西店' }, BOSS);
  boss.ask('vx-rofa-chain-confirmJoin', { ...CHAIN, shops: [{ shopId: 12, shopName: '万象' }] });
  // An empty `withdrawnIds` says that this phone takes nothing back, so shop 12 goes on waiting.
  // Leaving the field out would have dropped it.
  const other = { ...CHAIN, shops: [{ shopId: 13 }], withdrawnIds: [] };
  boss.ask('vx-rofa-chain-confirmJoin', other);
  // The name given by the first phone survives the second request, which didn't mention shop 12.
  expect(requestsFor(4)[0].shops).toEqual([
    { shopId: 12, shopName: '万象' },
    { shopId: 13, shopName: '城西店' },
  ]);
  // In the second round no request waits any more. The named withdrawals keep it from being
  // refused as an empty choice.
  const taken = { ...CHAIN, shops: [], withdrawnIds: [12, 13] };
  // The second time the answer was lost.
  for (const _try of [1, 2]) {
    expect(boss.ask('vx-rofa-chain-confirmJoin', taken)).toEqual({ val: 0, isJoined: false });
  }
  expect(requestsFor(4)).toEqual([]);
});

/**
 * The fields that a connect code of the given unit and shop carries, as they reach the method
 * after scanning.
 */
const idsFrom = (unitId: number, shopId: number) => {
  const upstream = supplyingUnits().find(({ id }) => id === unitId);
  return connectIds({ unitId, shopId }, upstream as never, BOSS);
};

test('a business that joins its first chain gets the pages of chains', () => {
  // Unit 5 starts with the pages hidden. Connecting to unit 4, a head office, opens them, even
  // before a shop has joined.
  const isOpen = () => param('tenant', tenantOf({ unitId: 5 }), 'enable_chain');
  expect(isOpen()).toBe('0');
  logIn('13800000051').ask('vx-rofa-chain-invite-connect', idsFrom(4, 41));
  expect(isOpen()).toBe('1');
});

test('nobody is asked or told again once there is nobody left to join', () => {
  boss.ask('vx-rofa-chain-invite-connect', idsFrom(5, 51));
  // The invitation came from the unit that is linked by code now, so it has been overtaken.
  expect(boss.ask('vx-rofa-chain-invite-get')).toEqual({});
  const check = () => boss.post('vx-rofa-chain-invite-connect', { ...idsFrom(4, 41), preCheck: 1 });
  // Shop 12 is still outside the chain, so there is somebody left to join.
  expect(check().msg ?? '').toBe('');
  // A closed shop no longer counts. Shop 11 remains, and it has joined.
  update('shop', 12, { flag: 0 }, BOSS);
  expect(check().msg).toBe('所有门店均已加入木子连锁总部');
});

// Each row changes a valid code of unit 5 and names the refusal to expect; an empty one means that
// the code is accepted. Several rows stay consistent in part, so the fields have to be checked
// against each other and not one by one.
test.each([
  ['a wholesaler’s own code', {}, ''],
  ['numbers that somebody has guessed', { upUniCode: 'QL1005' }, '连接码无效'],
  ['another business’s name', { upUniCode: 'QL1003' }, '连接码无效'],
  ['another chain', { chainUniCode: 'QL1004' }, '连接码无效'],
  ['a shop that he doesn’t supply', { chainUnitId: '2', chainOrgId: '21' }, '连接码无效'],
  [
    'a shop, which supplies nobody',
    {
      chainUniCode: 'QL1002',
      chainUnitId: '2',
      chainOrgId: '21',
      upUnitId: '2',
      upUniCode: 'QL1002',
    },
    '连接码无效',
  ],
  ['nothing', { upUnitId: undefined }, '连接码无效'],
])('a connect code with %s', (_what, change, msg) => {
  const ids = { ...idsFrom(5, 51), ...change };
  const check = boss.post('vx-rofa-chain-invite-connect', { ...ids, preCheck: 1 });
  expect(check.msg ?? '').toBe(msg);
  // The check before connecting must change nothing, whether the code is good or bad.
  expect(boss.ask('vx-rofa-chain-link-list').rows).toHaveLength(1);
  boss.post('vx-rofa-chain-invite-connect', ids);
  // One link exists from the start, and an accepted code adds the second.
  expect(boss.ask('vx-rofa-chain-link-list').rows).toHaveLength(msg ? 1 : 2);
});

test('the code of a shop in the chain leads to its head office', () => {
  const { connectCode } = boss.ask('vx-rofa-chain-shop-list', { ...CHAIN, joinedFlag: 1 }).rows[0];
  // The code is a link whose query carries the fields. The host given here just lets it be parsed.
  const ids = Object.fromEntries(new URL(connectCode, 'http://shop.test').searchParams);
  const other = logIn('13800000012');
  // Scanned from a shop of the chain, it still names the head office as the one to connect to.
  expect(other.ask('vx-rofa-chain-invite-connect', { ...ids, preCheck: 1 })).toEqual({
    val: true,
    name: '木子连锁总部',
    type: 'chain',
  });
});

test('a link ends for this shop, once the owner knows what is still on its way', () => {
  const link = { chainUniCode: 'QL1003' };
  // Kept from before the link ends, to be scanned at the end of the test.
  const [{ bill }] = distributionsOf('link', BOSS).filter(({ done }) => !done);
  const refusal = boss.post('vx-rofa-chain-link-unbind', link);
  expect(refusal).toMatchObject({ code: NEEDS_CONSENT, msg: expect.stringContaining('未入库') });
  const [supplier] = records('sc_org_supp', { targetSn: 'QL1003' }, BOSS);
  // Consent is the text of the question itself, sent back with the same request.
  boss.ask('vx-rofa-chain-link-unbind', { ...link, consent: refusal.msg });
  expect(boss.ask('vx-rofa-chain-link-isConnected').val).toBe(false);
  // The link is gone, so a repeated request reports nothing done and isn't refused.
  expect(boss.ask('vx-rofa-chain-link-unbind', link)).toEqual({ val: 0 });
  expect(records('sc_org_supp', { id: supplier.id, flag: 1 }, BOSS)).toHaveLength(1);
  // What was on its way comes in by its paper, with the same supplier.
  expect(boss.ask('vx-rofa-loadScanPreData', { billId: bill.id }).compId).toBe(supplier.id);
});

test('another supplier stands for an upstream, unless a bill that he has corrected waits', () => {
  const rows = () => boss.ask('vx-rofa-chain-supp-list', CHAIN).rows;
  // `suppId` is the upstream's own id here, and `localSuppId` the supplier in the shop's books.
  const [{ suppId, localSuppId }] = rows();
  const other = records('sc_org_supp', { flag: 1, targetSn: '' }, BOSS)[0];
  boss.ask('vx-rofa-chain-supp-verifyUnBind', {}, { suppId });
  boss.ask('vx-rofa-chain-supp-bind', { suppId, localSuppId: other.id });
  expect(rows()).toMatchObject([
    { localSuppId: other.id, localSuppName: other.name, boundFlag: 1 },
  ]);
  expect(localSuppId).not.toBe(other.id);
  update('sc_org_supp', other.id, { flag: 0 }, BOSS);
  // A stopped supplier stands for nobody, so the upstream counts as unbound again.
  expect(boss.ask('vx-rofa-chain-supp-list', { ...CHAIN, boundFlag: 0 }).rows).toHaveLength(1);

  const [linked] = boss.ask('vx-rofa-chain-supp-list', { chainUniCode: 'QL1003' }).rows;
  // His deliveries wait, and nobody has booked them yet.
  boss.ask('vx-rofa-chain-supp-verifyUnBind', {}, { suppId: linked.suppId });
  const [{ bill }] = distributionsOf('link', BOSS).filter(({ done }) => !done);
  const purchase = insert('purchase', { billNo: 'CG1', shopId: 11 }, BOSS);
  bookReceipt(bill, purchase.id, BOSS);
  const [taken] = records('receiptDone', { billId: bill.id, flag: 1 }, BOSS);
  // The booked receipt now differs from the bill in version and money. Deliveries that merely
  // waited didn't stop the check above; this does.
  update('receiptDone', taken.id, { billVer: bill.ver + 1, goodsMoney: 1 }, BOSS);
  const check = boss.post('vx-rofa-chain-supp-verifyUnBind', {}, { suppId: linked.suppId });
  expect(check.msg).toContain('已入库的单据');
  // Scanning binds a supplier by another way and has to meet the same refusal.
  const scanned = () => bindSupplier('QL1003', localSuppId, BOSS);
  expect(scanned).toThrow(check.msg);
  // The supplier is that of all shops.
  boss.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  const form = { suppId: linked.suppId, localSuppId };
  expect(boss.post('vx-rofa-chain-supp-bind', form).msg).toBe(check.msg);
  const stopped = { suppId, localSuppId: other.id };
  // The upstream already points to the stopped supplier, and binding the same one again returns
  // early. Pointing it elsewhere first lets the request get as far as the refusal.
  update('upstream', suppId, { suppId: localSuppId }, BOSS);
  expect(boss.post('vx-rofa-chain-supp-bind', stopped).msg).toBe('该供应商已停用');
});

test('the shop list says which shops have a head office and a wholesaler', () => {
  const shops = boss.ask('vx-mdm-org-shop-list').rows;
  expect(
    shops.map(({ id, joinedChain, joinedLink }: Form) => [id, joinedChain, joinedLink]),
  ).toEqual([
    [11, 1, 1],
    [12, 0, 0],
  ]);
});

test('who learns the till is invited after his first sale', () => {
  // Undoes the setting made before each test, so that the owner counts as a beginner.
  saveParam('user', BOSS.userId, 'rofa_need_beginner_task', '1', BOSS);
  const invitation = () => boss.ask('vx-rofa-chain-invite-get', {}).id;
  expect(invitation()).toBeUndefined();
  insert('sale', { shopId: 11, proDate: '2026-12-25', salesNum: 1 }, BOSS);
  expect(invitation()).toBeGreaterThan(0);
});
