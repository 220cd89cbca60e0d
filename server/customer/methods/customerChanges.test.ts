import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { get, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { takeCard } from '../takeCard';

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => openTestShop());
afterAll(closeTestShop);

const brief = ({ rows }: Form) =>
  rows.map(({ bizType, vxCaption, changes }: Form) => [
    `${vxCaption.createdBy} ${bizType}`,
    ...changes.map((change: Form) => `${change.caption}: ${change.old} > ${change.new}`),
  ]);

test('the log of a customer tells who changed what', () => {
  const boss = logIn();
  const trainee = logIn('13800000005');
  const { val: custId } = boss.ask('vx-mdm-saveCustomer', {
    userCust: { userName: '林晚', mobile: '13700001111', discount: 0.825 },
  });
  const save = (userCust: Form) => boss.ask('vx-mdm-saveCustomer', { userCust });
  save({ id: custId, userName: '林晚', gender: 2, rank: 2 });
  save({ id: custId, userName: '林晚', gender: 2 });
  boss.ask('vx-config-updateMobile', { custId, mobile: '13700002222' });
  boss.ask('vx-mdm-batchUpdateCustProp', { ids: [custId], props: { staffIds: '102,103' } });
  boss.ask('vx-mdm-user-cust-disable', { id: custId });
  const log = (by: typeof boss, form: Form = {}) =>
    by.ask('vx-rofa-changeLog-listByCust', { custId }, { pageNo: 1, pageSize: 20, ...form });
  expect(brief(log(boss))).toEqual([
    ['李木子 修改客户', '状态: 启用 > 停用'],
    ['李木子 修改客户', '所属店员:  > 陈静,王小燕'],
    ['李木子 修改客户', '手机号: 13700001111 > 13700002222'],
    ['李木子 修改客户', '性别:  > 女', '会员等级: 普通会员 > 金卡'],
    [
      '李木子 新增客户',
      '名称:  > 林晚',
      '手机号:  > 13700001111',
      '会员等级:  > 普通会员',
      '折扣:  > 82.5%',
      '状态:  > 启用',
    ],
  ]);
  expect(JSON.stringify(log(boss, { language: 'es' }))).toContain('"82,5%"');
  expect(log(boss, { pageNo: 2, pageSize: 2 })).toMatchObject({ total: 5, rows: { length: 2 } });
  // Who sees no telephone numbers doesn't read them here either.
  expect(brief(log(trainee))[2]).toEqual(['李木子 修改客户', '手机号: *** > ***']);
});

test('who has a card, and no longer has it, stands there as well', () => {
  const boss = logIn();
  const [first, second] = ['1370000444', '1370000555'].map(
    (number) =>
      boss.ask('vx-mdm-saveCustomer', { userCust: { userName: number, mobile: `${number}1` } }).val,
  );
  update('sc_user_cust', first, { vipId: 77, vipFlag: 1, cardNo: 'M77' }, OWNER);
  boss.ask('vx-mdm-changeBindVip', { vipId: 77, holderId: first, custId: second });
  boss.ask('vx-mdm-unbindVip', { custId: second, vipId: 77 });
  const latest = (custId: number) =>
    brief(boss.ask('vx-rofa-changeLog-listByCust', { custId }, { pageNo: 1, pageSize: 20 }))[0];
  expect(latest(first)).toContain('会员卡号: M77 > ');
  expect(latest(second)).toContain('会员卡号: M77 > ');
  const { cardNo } = takeCard(get('shop', 11, OWNER), '13700005551');
  expect(latest(second)).toContain(`会员卡号:  > ${cardNo}`);
});

test('in another language its own words change, and what people have written stays', () => {
  const { ask } = logIn();
  const save = (userCust: Form) => ask('vx-mdm-saveCustomer', { userCust });
  const { val: id } = save({ userName: '修改裤长', mobile: '13700003333' });
  save({ id, userName: '修改裤长', gender: 2, rem: '减5元' });
  const log = ask('vx-rofa-changeLog-listByCust', { custId: id }, { language: 'en' });
  expect(brief(log)[0].slice(1)).toEqual(['Gender:  > Female', 'Remark:  > 减5元']);

  const { val: childId } = ask('vx-mdm-saveFamilyInfo', { custId: id, name: 'Leo', gender: 1 });
  ask('vx-mdm-saveFamilyInfo', { id: childId, custId: id, gender: 2 });
  ask('vx-mdm-saveFollowUp', { custId: id, type: 1, staffId: 102, content: '电话' });
  const later = ask('vx-rofa-changeLog-listByCust', { custId: id }, { language: 'en' });
  expect(brief(later).flatMap(([, ...said]: string[]) => said)).toEqual(
    expect.arrayContaining(['Leo Gender: Male > Female', 'Follow-up:  > Telephone 电话']),
  );
});
