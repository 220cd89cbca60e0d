import dayjs from 'dayjs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Features } from '../../../src/core/rights/Features';
import { doAtOnce } from '../../core/background/daily';
import type { Form, Session } from '../../core/people/session';
import { findSession } from '../../core/people/sessions';
import { find, insert, records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';

let boss: ReturnType<typeof logIn>;
let clerk: ReturnType<typeof logIn>;
let session: Session;

beforeAll(() => {
  openTestShop({ customers: 60 });
  boss = logIn();
  clerk = logIn(CLERK);
  session = findSession(boss.record.sessionId, '') as Session;
});
afterAll(closeTestShop);

const day = (days = 0) => dayjs().add(days, 'day').format('YYYY-MM-DD');

const terms = {
  title: '满200减30',
  bizType: 0,
  groupValueLimit: 200,
  spuRange: 1,
  sendType: 1,
  execDto: { execType: 5, execNum: 30 },
  shopIds: [-1],
  effectPeriodType: 1,
  receiveEffectPeriod: 30,
  receiveEffectPeriodUnit: 2,
};
const fixed = (from: number, to: number) => ({
  effectPeriodType: 0,
  effectiveDate: `${day(from)} 00:00:00`,
  expiresDate: `${day(to)} 23:59:59`,
});

const save = (form: Form = {}, beside: Form = {}): number =>
  boss.ask('vx-rofa-saveCoup', { ...terms, ...form }, beside).val;
const customers = (): number[] => records('sc_user_cust', { flag: 1 }, session).map(({ id }) => id);
const held = (coupId: number) => records('custCoupon', { coupId }, session);
const held1 = (coupId: number) => held(coupId)[0];
const listed = (couponId: number, form: Form = {}) =>
  boss.ask('vx-mdm-listCustForCouponV2', { couponId, pageNo: 1, pageSize: 20, ...form });
const selection = (couponId: number, jsonParam: Form = {}, excludeIds = '') => ({
  selectParam: {
    apiKey: 'vx-mdm-user-cust-disable',
    jsonParam: { couponId, haveCoupon: 0, pageNo: 2, pageSize: 20, ...jsonParam },
  },
  selectPath: 'id',
  excludeIds,
});

test('a new coupon goes to the customers named with it, once, and pays at the till', () => {
  const [first, second] = customers();
  const form = { custIds: `${first},${second}`, grantNum: 2 };
  const once = { hashKey: 'the same save' };
  const id = save(form, once);
  expect(save(form, once)).toBe(id);
  expect(held(id).map(({ custId }) => custId)).toEqual([first, first, second, second]);
  expect(held1(id)).toMatchObject({ receiveChannel: 1, flag: 1 });

  const [sku] = records('dres_style_detail', {}, session);
  const details = [{ tenantSpuId: sku.tenantSpuId, num: 1, realPrice: 250, money: 250 }];
  const main = { compId: first, proDate: day() };
  const { usableCoups } = boss.ask('vx-rofa-salesbill-usableCoups', { main, details });
  expect(usableCoups).toHaveLength(2);
  expect(usableCoups[0]).toMatchObject({ usableFlag: 1, money: 30, subTitle: '满200元减30元' });
});

test('a coupon for a discount pays alone, also where a till sends it with others', () => {
  const [customer] = customers();
  const discount = { execDto: { execType: 1, execNum: 9 }, custIds: String(customer) };
  const ids = [
    save(discount),
    save({ custIds: String(customer) }),
    save({ custIds: String(customer) }),
  ];
  const couponKeys = ids.map((id) => ({ mineId: held1(id).id }));
  const [{ tenantSpuId }] = records('dres_style_detail', {}, session);
  const details = [{ tenantSpuId, num: 2, realPrice: 250, money: 500 }];
  const main = { compId: customer, proDate: day() };
  const off = (keys: Form[]) =>
    boss.post('vx-rofa-salesbill-calculate', { main, details, couponKeys: keys });
  expect(off(couponKeys.slice(0, 1)).data.coupMoney).toBe(50);
  expect(off(couponKeys.slice(1)).data.coupMoney).toBe(60);
  expect(off(couponKeys.slice(0, 2)).msg).toContain('折扣券不能');
});

test('a filter of goods becomes their list, and the coupon lowers only these', () => {
  const [style, other] = records('dres_style', { flag: 1, servFlag: 0 }, session);
  const spuRangeParam = { spuQryParam: { flag: 1, searchToken: style.code } };
  const half = { execDto: { execType: 1, execNum: 5 }, groupValueLimit: 0 };
  const id = save({ ...half, custIds: String(customers()[0]) }, { spuRangeParam });
  const { spuRange, spuList } = boss.ask('vx-rofa-getByIdForSeller', { id });
  expect({ spuRange, spuList }).toEqual({
    spuRange: 3,
    spuList: [{ spuId: style.id, spuName: style.name }],
  });
  const line = ({ id: tenantSpuId }: Form) => ({ tenantSpuId, num: 1, realPrice: 100, money: 100 });
  const main = { compId: customers()[0], proDate: day() };
  const details = [line(style), line(other)];
  const { usableCoups } = boss.ask('vx-rofa-salesbill-usableCoups', { main, details });
  expect(usableCoups.find(({ coupId }: Form) => coupId === id).money).toBe(50);

  boss.ask('vx-rofa-coupon-addGoods', { id, spuList: [{ spuId: other.id }, { spuId: style.id }] });
  expect(boss.ask('vx-rofa-getByIdForSeller', { id }).spuList).toHaveLength(2);
});

test.each<[string, Form, Form, number]>([
  ['from its amount on', {}, {}, 30],
  ['not a cent below it', {}, { money: 199.99 }, 0],
  ['in its own shop', { shopIds: [11] }, {}, 30],
  ['in no other one', { shopIds: [12] }, {}, 0],
  ['on its first day', fixed(0, 3), {}, 30],
  ['on its last day', fixed(0, 3), { proDate: day(3) }, 30],
  ['not a day longer', fixed(0, 3), { proDate: day(4) }, 0],
  ['not before its days', fixed(1, 3), {}, 0],
  ['for 85 % to the cent', { execDto: { execType: 1, execNum: 8.5 } }, { money: 333.33 }, 50],
])('at the till a coupon holds %s', (_name, form, { money = 200, proDate = day() }, off) => {
  const [compId] = customers();
  const id = save({ ...form, custIds: String(compId) });
  const [{ tenantSpuId }] = records('dres_style_detail', {}, session);
  const details = [{ tenantSpuId, num: 1, realPrice: money, money }];
  const sale = { main: { compId, proDate }, details };
  const { usableCoups } = boss.ask('vx-rofa-salesbill-usableCoups', sale);
  expect(usableCoups.find(({ coupId }: Form) => coupId === id)?.money ?? 0).toBe(off);
});

test.each<[string, Form]>([
  ['请输入优惠券名称', { title: ' ' }],
  ['优惠金额不能大于订单金额', { groupValueLimit: 20 }],
  ['请输入优惠金额', { execDto: { execType: 5, execNum: -3 } }],
  ['折扣须小于10折', { execDto: { execType: 1, execNum: 10 } }],
  ['结束日期不能早于今天', fixed(-3, -1)],
  ['开始日期不能晚于结束日期', fixed(3, 2)],
  ['请设置优惠券的有效期', { receiveEffectPeriod: 0 }],
  ['请设置优惠券的有效期', { receiveEffectPeriodUnit: 'x' }],
  ['请输入发放总量', { sendType: 2, totalQuantity: '', getLimit: 1 }],
  ['请选择货品', { spuRange: 3, spuList: [] }],
  ['每人发放数量须为1到99', { custIds: '1', grantNum: 100 }],
  ['客户不存在或已停用', { custIds: '987654' }],
])('refuses a coupon: %s', (msg, form) => {
  const before = records('coupon', {}, session).length;
  expect(boss.post('vx-rofa-saveCoup', { ...terms, ...form }).msg).toContain(msg);
  expect(records('coupon', {}, session)).toHaveLength(before);
});

test('everybody whom a filter finds gets one, except those taken out', () => {
  const id = save();
  const [first, second, third] = customers();
  update('sc_user_cust', third, { flag: 0 }, session);
  const wanted = customers().filter((one) => one !== first && one !== second);
  const entry = [{ couponId: id, num: 1 }];
  const selectAll = selection(id, {}, `${first},${second}`);
  boss.ask('vx-rofa-grantCoupsV2', entry, { selectAll });
  expect(held(id).map(({ custId }) => custId)).toEqual(wanted);
  expect(listed(id, { haveCoupon: 1 }).total).toBe(wanted.length);
  expect(
    listed(id, { haveCoupon: 0 })
      .rows.map((row: Form) => row.id)
      .sort(),
  ).toEqual([first, second]);
  const lost = { selectParam: { jsonParam: {} }, selectPath: 'id' };
  expect(boss.post('vx-rofa-grantCoupsV2', entry, { selectAll: lost }).msg).toBe('请选择客户');
  update('sc_user_cust', third, { flag: 1 }, session);
});

test('who is named twice gets it once, and who is no customer any more gets none', () => {
  const [first, second] = customers();
  expect(held(save({ custIds: `${first},${first}` }))).toHaveLength(1);
  update('sc_user_cust', second, { flag: 0 }, session);
  const entry = [{ couponId: save(), custId: second, num: 1 }];
  expect(boss.post('vx-rofa-grantCoupsV2', entry).msg).toBe('客户不存在或已停用');
  update('sc_user_cust', second, { flag: 1 }, session);
});

test('conditions on customers are those of their list', () => {
  const id = save();
  const rank = records('sc_user_cust', { flag: 1 }, session)[0].rank;
  for (const form of [{ rank }, { balanceGte: 1 }, { scoreLte: 100 }, { unConsumeDaysGte: 3 }]) {
    const list = boss.ask('vx-mdm-user-cust-list', { ...form, flag: 1, pageSize: 0 });
    expect(listed(id, { haveCoupon: 0, ...form }).total).toBe(list.total);
  }
  expect(() => listed(id, { nonsense: 1 })).toThrow('nonsense');
});

test('a stopped coupon or one that is over reaches nobody, what customers hold stays', () => {
  const [first, second] = customers();
  const stopped = save({ custIds: String(first) });
  const good = save();
  const coming = save({ ...fixed(2, 3), custIds: String(first) });
  const over = save(fixed(0, 0));
  update('coupon', over, { expiresDate: `${day(-1)} 23:59:59` }, session);
  boss.ask('vx-rofa-coupon-disable', `${stopped}`);
  const ids = [stopped, good, coming, over];
  const states = boss.ask('vx-rofa-checkCoupons', ids.join()).rows;
  expect(states.map(({ flag }: Form) => flag)).toEqual([2, 0, 1, 3]);
  const tab = (flags: string) =>
    boss
      .ask('vx-rofa-fetchListForSeller', { flags, sendType: 0, pageSize: 0 })
      .rows.map((row: Form) => row.id)
      .filter((id: number) => ids.includes(id));
  expect([tab('0,1'), tab('2'), tab('3')]).toEqual([[coming, good], [stopped], [over]]);

  const entries = [good, stopped].map((couponId) => ({ couponId, custId: second, num: 1 }));
  expect(boss.post('vx-rofa-grantCoupsV2', entries).msg).toContain('已停用或已过期');
  expect(held(good)).toHaveLength(0);
  expect(held(stopped).map(({ flag }) => flag)).toEqual([1]);
  const main = { compId: first, proDate: day() };
  const [sku] = records('dres_style_detail', {}, session);
  const details = [{ tenantSpuId: sku.tenantSpuId, num: 1, realPrice: 250, money: 250 }];
  const { usableCoups } = boss.ask('vx-rofa-salesbill-usableCoups', { main, details });
  expect(usableCoups.some(({ coupId }: Form) => coupId === stopped)).toBe(true);
});

test.each<[string, Form, string]>([
  ['days', { receiveEffectPeriod: 30, receiveEffectPeriodUnit: 2 }, day(30)],
  [
    'a calendar month',
    { receiveEffectPeriod: 1, receiveEffectPeriodUnit: 1 },
    dayjs().add(1, 'month').format('YYYY-MM-DD'),
  ],
  [
    'a year',
    { receiveEffectPeriod: 1, receiveEffectPeriodUnit: 0 },
    dayjs().add(1, 'year').format('YYYY-MM-DD'),
  ],
  ['days where nobody says otherwise', { receiveEffectPeriodUnit: undefined }, day(30)],
])('a coupon is valid for %s from when it is received', (_name, period, last) => {
  const id = save({ ...period, custIds: String(customers()[0]) });
  expect(held1(id).expiresDate?.slice(0, 10)).toBe(last);
});

test('a coupon for the birthday month goes to those who have told their birthday', () => {
  const [first, second] = customers();
  const birthday = `1990-${dayjs().add(2, 'month').format('MM')}-10`;
  update('sc_user_cust', first, { birthday, birthMd: '' }, session);
  update('sc_user_cust', second, { birthday: '', birthMd: '' }, session);
  const type = { effectPeriodType: 3, receiveEffectPeriodUnit: 1, title: '', bizType: 1 };
  const id = save({ ...type, custIds: `${first},${second}` });
  const month = dayjs().add(2, 'month');
  expect(held(id)).toHaveLength(1);
  expect(held1(id)).toMatchObject({
    custId: first,
    title: '满200减30',
    effectiveDate: month.startOf('month').format('YYYY-MM-DD'),
    expiresDate: `${month.endOf('month').format('YYYY-MM-DD')} 23:59:59`,
  });
  const shown = [0, 1].flatMap((haveCoupon) => listed(id, { haveCoupon, pageSize: 0 }).rows);
  expect(shown.some((row: Form) => row.id === second)).toBe(false);
});

test('a clerk may give coupons out, but neither make nor stop them', () => {
  const id = save();
  const roleId = Number(find('hr_staff', clerk.record.userId, session)?.roleIds);
  const { funcs } = find('role', roleId, session) as Form;
  update('role', roleId, { funcs: [...funcs, { id: Features.coupons.grant }] }, session);
  const entry = [{ couponId: id, custId: customers()[0], num: 1 }];
  expect(clerk.post('vx-rofa-grantCoupsV2', entry).code).toBe(0);
  expect(clerk.post('vx-rofa-saveCoup', terms).msg).toMatch('您当前暂无该权限');
  expect(clerk.post('vx-rofa-coupon-disable', id).msg).toMatch('您当前暂无该权限');
  expect(clerk.post('vx-rofa-saveNewUserCouponPlan', { execs: [] }).msg).toMatch(
    '您当前暂无该权限',
  );
  update('role', roleId, { funcs }, session);
});

test('a new customer gets the coupons of a plan in force at once', () => {
  const id = save({ bizType: 2, title: '' });
  const execs = [{ id, num: 2, caption: '满200减30' }];
  const { val: planId } = boss.ask('vx-rofa-saveNewUserCouponPlan', { shopIds: [-1], execs });
  const plan = boss.ask('vx-rofa-getNewUserCouponPlan');
  expect(plan).toMatchObject({ id: planId, flag: 1, shopIds: [-1] });
  expect(plan.execs[0]).toMatchObject({ id, num: 2, groupValueLimit: 200 });
  const add = (userName: string, mobile: string) =>
    boss.ask('vx-mdm-saveCustomer', { userCust: { userName, mobile } }).val;
  const guest = add('新客一', '13900003331');
  expect(held(id)).toMatchObject([
    { custId: guest, receiveChannel: 3 },
    { custId: guest, receiveChannel: 3 },
  ]);
  boss.ask('vx-rofa-disableNewUserCouponPlan', {}, { id: planId });
  add('新客二', '13900003332');
  expect(held(id)).toHaveLength(2);
  expect(boss.ask('vx-rofa-giveCoupsPlan').newUserCoupPlan).toEqual({ id: planId, flag: 0 });
});

test('on the member day each level gets its own coupons, once', () => {
  const [forAll, forGuests] = [save(), save()];
  const [first, second] = customers();
  update('sc_user_cust', first, { vipFlag: 1, rank: 3 }, session);
  update('sc_user_cust', second, { vipFlag: 0, rank: 3 }, session);
  const plan = {
    triggerTime: dayjs().date(),
    shopIds: [-1],
    execs: { 3: [{ id: forAll, num: 1 }], '-1': [{ id: forGuests, num: 1 }] },
  };
  boss.ask('vx-rofa-saveMemberDayCouponPlan', plan);
  doAtOnce('coupons');
  doAtOnce('coupons');
  const times = (id: number, custId: number) =>
    held(id).filter((own) => own.custId === custId).length;
  expect([times(forAll, first), times(forAll, second)]).toEqual([1, 0]);
  expect([times(forGuests, first), times(forGuests, second)]).toEqual([0, 1]);
});

test('birthday coupons come so many days ahead, to each birthday once', () => {
  const id = save({ bizType: 1, title: '生日券' });
  const [first, second] = customers();
  const born = (days: number) => `1990-${dayjs().add(days, 'day').format('MM-DD')}`;
  update('sc_user_cust', first, { birthday: born(5), birthMd: '' }, session);
  update('sc_user_cust', second, { birthday: born(6), birthMd: '' }, session);
  const timing = { triggerTime: '5', triggerTimeUnit: 2, triggerKind: 1, eventPeriodUnit: 2 };
  boss.ask('vx-rofa-saveBirthdayCouponPlan', { ...timing, shopIds: [-1], execs: [{ id, num: 1 }] });
  doAtOnce('coupons');
  doAtOnce('coupons');
  const owners = held(id).map(({ custId }) => custId);
  expect(owners.filter((custId) => custId === first)).toHaveLength(1);
  expect(owners).not.toContain(second);
});

test('plans for sales: one way stops the other, and a stopped coupon is no longer promised', () => {
  const [stays, goes] = [save(), save()];
  const rules = [{ treshold: 100, coupons: [stays, goes].map((id) => ({ id, num: 1 })) }];
  const { val: steps } = boss.ask('vx-rofa-billedCoupsPlan-save', { rules });
  const promised = () => boss.ask('vx-rofa-billedCoupsPlan-apply', { money: 150 }).rows;
  expect(promised()).toHaveLength(2);
  boss.ask('vx-rofa-coupon-disable', { ids: `${goes}` });
  expect(promised().map(({ id }: Form) => id)).toEqual([stays]);
  boss.ask('vx-rofa-billRatioCoupPlan-save', { ratio: 0.1, roundMode: 1 });
  expect(promised()).toMatchObject([{ title: '无门槛减15', num: 1 }]);
  expect(boss.ask('vx-rofa-billedCoupsPlan')).toMatchObject({ id: steps, flag: 0 });
  boss.ask('vx-rofa-billedCoupsPlan-enable', {}, { id: steps });
  expect(promised()).toHaveLength(1);
});

test('goods come to a coupon only by the shop that made it, or by who may work there', () => {
  const [old, added] = records('dres_style', {}, session).map(({ id }) => ({ spuId: id }));
  const id = save({ spuRange: 3, spuList: [old] });
  const { userId } = clerk.record;
  const roleId = Number(find('hr_staff', userId, session)?.roleIds);
  const { funcs } = find('role', roleId, session) as Form;
  update('role', roleId, { funcs: [...funcs, { id: Features.coupons.add }] }, session);
  const add = () => clerk.post('vx-rofa-coupon-addGoods', { id, spuList: [added] });
  update('coupon', id, { shopId: 12 }, session);
  const mayChange = () => [
    clerk.ask('vx-rofa-getByIdForSeller', { id }).mayChange,
    clerk.ask('vx-rofa-fetchListForSeller').rows.find((one: Form) => one.id === id).mayChange,
  ];
  expect(add().msg).toBe('由其他门店创建，您不能修改或结束');
  expect(mayChange()).toEqual([false, false]);
  update('coupon', id, { shopId: 11 }, session);
  expect([add().code, find('coupon', id, session)?.spuList.length]).toEqual([0, 2]);
  expect(mayChange()).toEqual([true, true]);
  update('role', roleId, { funcs }, session);
});

test('another shop shows a plan that holds for all, but cannot change it', () => {
  const id = save();
  const plan = { planKind: 'rechargeCoupsPlan', shopIds: [-1], shopId: 12, rules: [] };
  for (const old of records('couponPlan', { planKind: plan.planKind }, session))
    update('couponPlan', old.id, { flag: -1 }, session);
  const theirs = insert('couponPlan', plan, session).id;
  expect(boss.ask('vx-rofa-rechargeCoupsPlan')).toMatchObject({ id: theirs, shopId: 12 });
  const rules = [{ treshold: 1, coupons: [{ id, num: 1 }] }];
  const reply = boss.post('vx-rofa-rechargeCoupsPlan-save', { id: theirs, rules });
  expect(reply.msg).toBe('此规则由其他门店设置，不能修改');
});

test.each([
  ['vx-rofa-rechargeCoupsPlan', 'rechargeCoupsPlan'],
  ['vx-rofa-getBirthdayCouponPlan', 'birthdayCoupPlan'],
])('%s: what another shop has made for all and stopped is in nobody’s way', (method, planKind) => {
  for (const old of records('couponPlan', { planKind }, session))
    update('couponPlan', old.id, { flag: -1 }, session);
  insert('couponPlan', { planKind, shopIds: [-1], shopId: 12, flag: 0 }, session);
  const state = () => boss.ask('vx-rofa-giveCoupsPlan')[planKind].flag;
  expect([boss.ask(method).id, state()]).toEqual([undefined, undefined]);
  const acting = insert('couponPlan', { planKind, shopIds: [-1], shopId: 12 }, session).id;
  expect([boss.ask(method).id, state()]).toEqual([acting, 1]);
});
