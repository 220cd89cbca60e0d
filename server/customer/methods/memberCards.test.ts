import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { call } from '../../call';
import { playServices } from '../../core/outside';
import type { Form } from '../../core/people/session';
import { post } from '../../core/records/ledger';
import { find, insert, type Rec, records, update } from '../../core/records/record';
import { ownerOfNumber, phoneName } from '../../marketing/claimant';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { customerBehind, ownToken } from '../ownPage';
import { takeCard } from '../takeCard';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
let boss: ReturnType<typeof logIn>;

playServices('messenger');
beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

/** The app market hears of nobody's session, only of a token. */
function market(who: typeof boss, apiKey: string, jsonParam: Form = {}) {
  const mktToken = who.ask('vx-amkt-getToken').val;
  const form = { apiKey, mktToken, sessionId: '', jsonParam: JSON.stringify(jsonParam) };
  const { code, msg, data } = call(form, 'http://shop.test');
  if (code) throw new Error(msg);
  return data;
}

/** Says yes where the server asks. */
function agree(method: string, form: Form) {
  const { code, msg } = boss.post(method, form);
  expect([code, msg]).toEqual([NEEDS_CONSENT, expect.stringContaining('两份资料将合并')]);
  return boss.ask(method, { ...form, consent: msg });
}

const card = { shopName: '潮流女装', logoDocId: 'goods-dress-aa3355', modelDocId: 'card-7a1f3d' };

test('a card is made once, belongs to the shop, and rests while WeChat reviews it', () => {
  const { rows } = market(boss, 'vx-amkt-fetchCardTemplate', { incDefault: 1 });
  expect(rows.map(({ unitId }: Form) => unitId)).toEqual([0, 0, 0, 0]);
  expect(market(boss, 'vx-amkt-fetchDefaultCardTemplate', { cardId: 0 })).toEqual({});
  insert('wechatApp', { appId: 'wx1', name: '公众号' }, SESSION);
  const form = { ...card, appId: 'wx1', hashKey: 'card' };
  const { val: id } = market(boss, 'vx-amkt-saveTemplate', form);
  expect(market(boss, 'vx-amkt-saveTemplate', form).val).toBe(id);
  expect(market(boss, 'vx-amkt-fetchDefaultCardTemplate', { cardId: 0 })).toMatchObject({
    id,
    setting: { showScoreFlow: 1, showBalFlow: 1, showConsRecord: 1, showBal: 1, showScore: 1 },
  });
  market(boss, 'vx-amkt-changeCard', { cardId: id });
  expect(boss.ask('vx-amkt-getShopCardId').val).toBe(id);

  market(boss, 'vx-amkt-commitCardToWX', { cardId: id });
  const look = () => market(boss, 'vx-amkt-fetchDefaultCardTemplate', { cardId: id }).wxAuditFlag;
  expect(() => market(boss, 'vx-amkt-saveTemplate', { ...card, id })).toThrow('审核中');
  expect([look(), look()]).toEqual([1, 2]);
  const renamed = { ...card, id, shopName: '别的' };
  expect(() => market(boss, 'vx-amkt-saveTemplate', renamed)).toThrow('不能修改名称');
});

test('whoever lacks the right is refused on the market’s line, too', () => {
  const clerk = logIn('13800000005');
  expect(() => market(clerk, 'vx-amkt-saveTemplate', card)).toThrow('暂无该权限');
  expect(() => market(clerk, 'vx-amkt-subMerchant-save', {})).toThrow('暂无该权限');
  const form = { apiKey: 'vx-amkt-saveTemplate', sessionId: '', jsonParam: JSON.stringify(card) };
  expect(call(form, 'http://shop.test').code).toBeLessThan(0);
});

test('a merchant of no certain trade is refused with a reason, and passes with another one', () => {
  const { val: cardId } = market(boss, 'vx-amkt-editCardTemplate', card);
  const papers = { operatorDocId: 'a', agreementDocId: 'b', protocolDocId: 'c' };
  const apply = (secondaryCategoryId: number) =>
    market(boss, 'vx-amkt-subMerchant-save', {
      cardId,
      ...papers,
      primaryCategoryId: 1,
      secondaryCategoryId,
    });
  apply(103);
  expect(market(boss, 'vx-amkt-subMerchant-get', { cardId })).toMatchObject({
    auditFlag: -1,
    remImgs: ['a'],
    rem: expect.stringContaining('客服'),
    // As its licence has them, which the bank has seen.
    vxEntName: '杭州木子服饰有限公司',
    vxBizLicenceNo: '91330100MA2ABCDE1X',
  });
  expect(() => apply(203)).toThrow('类目');
  apply(101);
  const look = () => market(boss, 'vx-amkt-fetchDefaultCardTemplate', { cardId }).subMchAuditFlag;
  expect([look(), look()]).toEqual([0, 1]);
});

test('who took the card becomes a customer once', () => {
  const { id } = insert('cardVisitor', { nickName: '小鹿', cardNo: 'V1', vipId: 7 }, SESSION);
  expect(boss.ask('vx-mdm-loadVisitorList').total).toBe(1);
  boss.ask('vx-mdm-createCustomerByVisitor', { id });
  expect(() => boss.ask('vx-mdm-createCustomerByVisitor', { id })).toThrow('已关联');
  expect(boss.ask('vx-mdm-loadVisitorList').total).toBe(0);
});

test('who took the card is the customer who has his number, however it is written', () => {
  const add = (mobile: string) =>
    boss.ask('vx-mdm-saveCustomer', { userName: `老客${mobile}`, mobile }).val as number;
  const known = add('13711112222');
  const visitor = { nickName: '陌生昵称', mobile: '+86 137 1111 2222', cardNo: 'V88', vipId: 88 };
  const { id } = insert('cardVisitor', visitor, SESSION);
  const count = () => boss.ask('vx-mdm-user-cust-list', {}).total;
  const before = count();
  expect(boss.ask('vx-mdm-createCustomerByVisitor', { id }).val).toBe(known);
  expect(count()).toBe(before);
  expect(find('sc_user_cust', known, SESSION)).toMatchObject({ vipId: 88, vipFlag: 1 });
});

test('whoever has a card is a member on his file, in lists and at the till', () => {
  const add = (userName: string) => insert('sc_user_cust', { userName, mobile: '' }, SESSION).id;
  const [taker, receiver, member] = [add('小满'), add('小寒'), add('小雪')];
  boss.ask('vx-mdm-saveCustomer', { id: member, userName: '小雪', vipFlag: 1 });
  const { id } = insert('cardVisitor', { nickName: '小满', cardNo: 'V9', vipId: 9 }, SESSION);
  const isMember = (custId: number) => [
    boss.ask('vx-mdm-user-cust-list', { id: custId }).rows[0].vipFlag,
    boss.ask('vx-mdm-user-cust-list', { id: custId, vipFlag: 1 }).total,
    boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: custId }).vipFlag,
  ];
  agree('vx-mdm-relevanceVisitor', { id, localCustId: taker });
  boss.ask('vx-mdm-changeBindVip', { vipId: 9, holderId: taker, custId: receiver });
  const { val: holder } = boss.ask('vx-amkt-createCustomer', {
    cardNo: '70099',
    hashKey: 'card 70099',
  });
  const [found] = boss.ask('vx-mdm-user-cust-list', { searchToken: 'hy0099' }).rows;
  expect(found.id).toBe(holder);
  const all = () => [taker, receiver, member, holder].map(isMember);
  const of = (...flags: number[]) => flags.map((flag) => [flag, flag, flag]);
  expect(all()).toEqual(of(0, 1, 1, 1));
  const leave = (custId: number) => boss.ask('vx-mdm-saveCustomer', { id: custId, vipFlag: 0 });
  expect(() => leave(receiver)).toThrow('请先解绑');
  // Who was a member before stays one without the card.
  boss.ask('vx-mdm-changeBindVip', { vipId: 9, holderId: receiver, custId: member });
  boss.ask('vx-mdm-unbindVip', { vipId: 9, custId: member });
  expect(all()).toEqual(of(0, 0, 1, 1));
});

test('who earned points with a card stays a member without it', () => {
  const [holder, next] = ['小夏', '小秋'].map(
    (userName) => insert('sc_user_cust', { userName, mobile: '' }, SESSION).id,
  );
  const { id } = insert('cardVisitor', { nickName: '小夏', cardNo: 'V31', vipId: 31 }, SESSION);
  agree('vx-mdm-relevanceVisitor', { id, localCustId: holder });
  post(id, '2026-12-01', [{ what: 'score', a: holder, num: 300 }]);
  boss.ask('vx-mdm-changeBindVip', { vipId: 31, holderId: holder, custId: next });
  boss.ask('vx-mdm-unbindVip', { vipId: 31, custId: next });
  const flags = [holder, next].map((one) => find('sc_user_cust', one, SESSION)?.vipFlag);
  expect(flags).toEqual([1, 0]);
});

test('in an older shop a member loses a card, and whoever gets it next is one only as long as he has it', () => {
  const own = { mobile: '', userName: '小雷', vipFlag: 1, vipId: 12, cardNo: 'V12' };
  const { id: member } = insert('sc_user_cust', own, SESSION);
  const { id: next } = insert('sc_user_cust', { mobile: '', userName: '小风' }, SESSION);
  const members = () =>
    [member, next].map((id) => boss.ask('vx-mdm-user-cust-list', { id }).rows[0].vipFlag);
  boss.ask('vx-mdm-changeBindVip', { vipId: 12, holderId: member, custId: next });
  expect(members()).toEqual([1, 1]);
  boss.ask('vx-mdm-unbindVip', { vipId: 12, custId: next });
  expect(members()).toEqual([1, 0]);
});

test('a number of plastic stays with its customer, whatever becomes of the card taken online', () => {
  const [first, second] = ['60031', '60032'].map(
    (cardNo) => insert('sc_user_cust', { userName: cardNo, mobile: '', cardNo }, SESSION).id,
  );
  const { id } = insert('cardVisitor', { nickName: '小雨', cardNo: 'V8', vipId: 8 }, SESSION);
  const holders = () =>
    ['60031', '60032', 'V8'].map((cardNo) => boss.ask('vx-amkt-fetchCustomer', { cardNo })?.id);
  agree('vx-mdm-relevanceVisitor', { id, localCustId: first });
  expect(holders()).toEqual([first, second, first]);
  boss.ask('vx-mdm-changeBindVip', { vipId: 8, holderId: first, custId: second });
  expect(holders()).toEqual([first, second, second]);
  boss.ask('vx-mdm-unbindVip', { vipId: 8, custId: second });
  expect(holders()).toEqual([first, second, undefined]);
});

test('nobody answers to another one’s number, and no number is lost with a card that moves', () => {
  const holderOf = (cardNo: string) => boss.ask('vx-amkt-fetchCustomer', { cardNo })?.id;
  const add = (cardNo: string, vipId = 0) =>
    insert('sc_user_cust', { userName: cardNo, mobile: '', cardNo, vipId }, SESSION).id;
  const give = (vipId: number, holderId: number, custId: number) =>
    boss.ask('vx-mdm-changeBindVip', { vipId, holderId, custId });

  // Nothing but its holder names this card.
  const [first, second] = [add('M61', 61), add('60061')];
  give(61, first, second);
  expect([holderOf('M61'), holderOf('60061')]).toEqual([second, second]);

  // A card that was taken before has the number of the one of plastic.
  const [third, fourth] = [add('60062', 1_600_000_062), add('')];
  const taken = { nickName: '小雪', cardNo: '60062', vipId: 1_600_000_062, custId: third, flag: 0 };
  insert('cardVisitor', taken, SESSION);
  give(taken.vipId, third, fourth);
  expect([holderOf('60062'), holderOf('1600000062')]).toEqual([third, fourth]);

  // The till has made a customer of a card before the shop looked at who took it.
  const { id } = insert('cardVisitor', { nickName: '小雪', cardNo: 'V63', vipId: 63 }, SESSION);
  const { val: atTill } = boss.ask('vx-amkt-createCustomer', { cardNo: 'V63', hashKey: 'V63' });
  expect(() => boss.ask('vx-mdm-relevanceVisitor', { id, localCustId: first })).toThrow('已关联');
  expect(holderOf('V63')).toBe(atTill);
});

test('the card of a customer who was stopped makes nobody a new one', () => {
  const { val: id } = boss.ask('vx-amkt-createCustomer', { cardNo: 'V64', hashKey: 'V64' });
  boss.ask('vx-mdm-user-cust-disable', { id });
  const { msg } = boss.post('vx-amkt-createCustomer', { cardNo: 'V64', hashKey: 'again' });
  expect(msg).toBe('该客户已停用');
});

describe('a regular whom the shop knows by name takes the card on her phone', () => {
  let mobile = 13711110000;
  /** With her points, the coupon that the phone has taken, and the address of its page. */
  function takesCard() {
    mobile += 1;
    const number = String(mobile);
    const userName = `熟客${mobile}`;
    const id: number = boss.ask('vx-mdm-saveCustomer', { userName }).val;
    boss.ask('vx-mdm-saveScoreChange', { traderId: id, score: 500 });
    const shop = find('shop', 11, SESSION) as Rec<'shop'>;
    const holder = takeCard(shop, number);
    insert('custCoupon', { custId: holder.id, coupId: 1, title: '手机领取', flag: 1 }, SESSION);
    return { id, number, holder, token: ownToken(holder) };
  }
  const count = () => boss.ask('vx-mdm-user-cust-list', {}).total;
  const waiting = () => boss.ask('vx-mdm-loadVisitorList').rows as Form[];

  test.each<[string, (her: ReturnType<typeof takesCard>) => unknown]>([
    [
      'her number is noted at the till',
      ({ id: custId, number }) => agree('vx-config-updateMobile', { custId, mobile: number }),
    ],
    [
      'her number is typed on her file',
      ({ id, number }) =>
        agree('vx-mdm-saveCustomer', { id, userName: `熟客${number}`, mobile: number }),
    ],
    [
      'she is found among those who took the card',
      ({ id: localCustId, number }) => {
        const { id } = waiting().find((one) => one.mobile === number) as Form;
        agree('vx-mdm-relevanceVisitor', { id, localCustId });
      },
    ],
  ])('%s: she is one customer, with points, card and coupon', (_name, recognise) => {
    const before = count();
    const her = takesCard();
    expect([count(), waiting().length]).toEqual([before + 2, 1]);
    recognise(her);
    expect([count(), waiting()]).toEqual([before + 1, []]);
    const { id, number, holder, token } = her;
    expect(customerBehind(token)).toMatchObject({ id, mobile: number, cardNo: holder.cardNo });
    expect(boss.ask('vx-amkt-fetchCustomer', { cardNo: holder.cardNo }).id).toBe(id);
    expect(boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id }).score).toBe(
      500,
    );
    const log = boss.ask(
      'vx-rofa-changeLog-listByCust',
      { custId: id },
      { pageNo: 1, pageSize: 20 },
    );
    expect(log.rows.flatMap(({ changes }: Form) => changes)).toContainEqual(
      expect.objectContaining({ caption: '会员卡号', old: '', new: holder.cardNo }),
    );
    // Beside it is the one for new customers, once.
    expect(records('custCoupon', { custId: id }, SESSION)).toHaveLength(2);
  });

  test('who has another card keeps that, and her phone shows it', () => {
    const { id: custId, number: mobile, token } = takesCard();
    const visitor = { nickName: '微信用户', cardNo: `W${mobile}`, vipId: Number(mobile) };
    const { id } = insert('cardVisitor', visitor, SESSION);
    agree('vx-mdm-relevanceVisitor', { id, localCustId: custId });
    agree('vx-config-updateMobile', { custId, mobile });
    expect(customerBehind(token)).toMatchObject({ id: custId, cardNo: visitor.cardNo });
    expect(waiting()).toEqual([]);
  });

  test.each([
    ['owes', 'balance', -5],
    ['has paid in', 'stored', 50],
  ] as const)('what she %s on her phone’s card is hers', (_name, what, num) => {
    const { id, number, holder } = takesCard();
    post(holder.id, '2026-12-01', [{ what, a: holder.id, num }]);
    agree('vx-config-updateMobile', { custId: id, mobile: number });
    const purse = { traderKind: 2, traderId: id };
    expect(boss.ask('vx-acct-get-balanceAndScore', purse).balance).toBe(num);
  });

  test.each([
    ['she had none', 0],
    ['she had one of her own', 77],
  ])('a stranger who was taken for her loses her number with the card: %s', (_name, vipId) => {
    const { id: localCustId, number, token } = takesCard();
    if (vipId) update('sc_user_cust', localCustId, { vipId, vipFlag: 1 }, SESSION);
    const { id } = waiting().find((one) => one.mobile === number) as Form;
    const { msg } = boss.post('vx-mdm-relevanceVisitor', { id, localCustId });
    expect(msg).toContain(`“${phoneName(number)}”`);
    expect(msg).toContain(`“熟客${number}”`);
    expect(customerBehind(token)?.id).not.toBe(localCustId);

    agree('vx-mdm-relevanceVisitor', { id, localCustId });
    expect(customerBehind(token)?.id).toBe(localCustId);
    const unbind = () => {
      const held = find('sc_user_cust', localCustId, SESSION)?.vipId;
      boss.ask('vx-mdm-unbindVip', { custId: localCustId, vipId: held });
      return find('sc_user_cust', localCustId, SESSION)?.mobile;
    };
    expect([unbind(), customerBehind(token)]).toEqual(['', undefined]);
    expect(ownerOfNumber(number, SESSION)).toBeUndefined();

    // What somebody types is hers, whatever becomes of her next card.
    boss.ask('vx-config-updateMobile', { custId: localCustId, mobile: number });
    update('sc_user_cust', localCustId, { vipId: 78 }, SESSION);
    expect(unbind()).toBe(number);
  });

  test('who is nobody whom the shop knew stays a customer of her own', () => {
    const { holder } = takesCard();
    boss.ask('vx-mdm-createCustomerByVisitor', { id: waiting()[0].id });
    expect([waiting(), find('sc_user_cust', holder.id, SESSION)?.flag]).toEqual([[], 1]);
  });
});
