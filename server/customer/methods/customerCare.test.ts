import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

let boss: ReturnType<typeof logIn>;
let trainee: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop({ customers: 60 });
  boss = logIn();
  trainee = logIn('13800000005');
});
afterAll(closeTestShop);

const addCustomer = (userName: string) =>
  boss.ask('vx-mdm-saveCustomer', { userCust: { userName } }).val as number;
const logOf = (custId: number) =>
  boss
    .ask('vx-rofa-changeLog-listByCust', { custId })
    .rows.map(({ changes: [change] }: Form) => `${change.caption}: ${change.old} > ${change.new}`);

test('a customer with 25 labels, and a label with 45 customers, lose nothing when they are edited', () => {
  const custId = addCustomer('标签客户');
  const labels = Array.from({ length: 25 }, (_, index) =>
    boss.ask('vx-amkt-saveCustomerLabel', { labelName: `标签${index}` }),
  ).map(({ val }) => val);
  const change = (form: Form) => boss.ask('vx-amkt-saveLabelsOfCustomer', { custId, ...form });
  change({ addLabelIds: labels.join() });
  const page = (pageNo: number) =>
    boss.ask('vx-amkt-listLabelByCustId', { custId }, { pageNo, pageSize: 20 });
  expect(page(1)).toMatchObject({ total: 25, rows: { length: 20 } });
  change({ rmLabelIds: String(labels[0]) });
  expect([page(1).total, page(2).rows.length]).toEqual([24, 4]);
  expect(logOf(custId)[0]).toMatch(/^标签: 标签0,标签1,.* > 标签1,/);

  const { rows } = boss.ask('vx-mdm-user-cust-list', { flag: 1 }, { pageSize: 45 });
  const labelId = labels[0];
  const edit = (form: Form) => boss.ask('vx-amkt-editLabelCustomers', { labelId, ...form });
  edit({ addCustIds: rows.map(({ id }: Form) => id).join(), rmCustIds: '' });
  const customers = (form: Form) => boss.ask('vx-amkt-findByLabelId', { labelId }, form);
  const pages = [1, 2, 3].map((pageNo) => customers({ pageNo, pageSize: 20 }).rows[0].details);
  expect(pages.map(({ length }) => length)).toEqual([20, 20, 5]);
  edit({ addCustIds: '', rmCustIds: String(rows[7].id) });
  expect(customers({ pageSize: 20 }).total).toBe(44);
  const others = boss.ask('vx-mdm-user-cust-list', { flag: 1, withoutLabel: labelId });
  expect(others.rows.map(({ id }: Form) => id)).toContain(rows[7].id);
  expect(others.rows.map(({ id }: Form) => id)).not.toContain(rows[8].id);
});

test.each([
  ['exactly ten letters', '一二三四五六七八九十', 0],
  ['eleven letters', '一二三四五六七八九十一', -1],
  ['no letters', '  ', -1],
  ['a name that is taken', '一二三四五六七八九十', -1],
])('a label name of %s', (_reason, labelName, code) => {
  expect(boss.post('vx-amkt-saveCustomerLabel', { labelName }).code).toBe(code);
});

test('family: fields that aren’t sent stay, and a removed member is gone', () => {
  const custId = addCustomer('有家人');
  const extProps = [{ propName: 'prop2', propVal: '40' }];
  const member = { id: '', custId, name: '小宝', relation: '儿子', gender: 1, bodyHeight: 110 };
  const { val: id } = boss.ask('vx-mdm-saveFamilyInfo', { ...member, extProps });
  boss.ask('vx-mdm-saveFamilyInfo', { id, custId, name: '大宝' });
  expect(boss.ask('vx-mdm-getFamilyDetail', { id })).toMatchObject({
    name: '大宝',
    bodyHeight: 110,
    extProps,
    vxCaption: { gender: '男' },
  });
  expect(boss.post('vx-mdm-saveFamilyInfo', { id: '', custId, name: '' }).code).toBe(-1);
  expect(trainee.post('vx-mdm-deleteFamilyInfo', { id }).code).toBe(-1);
  boss.ask('vx-mdm-deleteFamilyInfo', { id });
  expect(boss.ask('vx-mdm-getFamilyList', { custId, flag: 1 }).rows).toEqual([]);
  expect(logOf(custId)[0]).toBe('家庭成员: 儿子 大宝 > ');
});

const ADDRESS = { contactName: '林晚', contactPhone: '13700001111', province: '浙江省' };

test('the log names what changed of a relative and of an address, but no hidden numbers', () => {
  const custId = addCustomer('有变化');
  const latest = (by = boss) =>
    by
      .ask('vx-rofa-changeLog-listByCust', { custId })
      .rows[0].changes.map((change: Form) => `${change.caption}: ${change.old} > ${change.new}`);
  const child = { id: '', custId, name: '小宝', birthday: '2016-06-01' };
  const { val: id } = boss.ask('vx-mdm-saveFamilyInfo', child);
  const extProps = [{ propName: 'prop1', propVal: '文艺' }];
  boss.ask('vx-mdm-saveFamilyInfo', { id, birthday: '2016-06-02', extProps });
  expect(latest()).toEqual(['小宝 生日: 2016-06-01 > 2016-06-02', '小宝 风格偏好:  > 文艺']);

  const place = { custId, ...ADDRESS, detailAddress: '一号' };
  const { val: placeId } = boss.ask('vx-mdm-receiver-addr-save', place);
  const change = { id: placeId, contactPhone: '13700002222', isDefault: 1 };
  boss.ask('vx-mdm-receiver-addr-save', change);
  expect(latest()).toEqual(['联系电话: 13700001111 > 13700002222', '默认地址: 否 > 是']);
  expect(latest(trainee)).toEqual(['联系电话: *** > ***', '默认地址: 否 > 是']);
});

test('nothing is written into what somebody has deleted, and no save deletes', () => {
  const custId = addCustomer('已联系');
  const { val: id } = boss.ask('vx-mdm-saveFollowUp', { custId, type: 1, staffId: 102 });
  trainee.ask('vx-mdm-saveFollowUp', { id, flag: -1, content: '想换码' });
  expect(boss.ask('vx-mdm-listFollowUp', { custId }).rows).toMatchObject([{ content: '想换码' }]);
  boss.ask('vx-mdm-deleteFollowUp', { id });
  expect(boss.post('vx-mdm-saveFollowUp', { id, content: '已换码' }).msg).toContain('已被删除');
});

test('the latest follow-up is that of those which are left', () => {
  const custId = addCustomer('待回访');
  const latest = () => boss.ask('vx-mdm-getLatestFollowUp', { custId }).val;
  expect(latest()).toBe('');
  const justCalled = () =>
    boss.ask('vx-mdm-user-cust-list', { ids: String(custId), nonFollowUpDays: '0' }).total;
  expect(justCalled()).toBe(0);
  const { val: id } = boss.ask('vx-mdm-saveFollowUp', {
    custId,
    type: 1,
    staffId: 102,
    content: '喜欢亚麻',
    docIds: 'a,b',
  });
  expect(justCalled()).toBe(1);
  const [row] = boss.ask('vx-mdm-listFollowUp', { custId }).rows;
  expect(row).toMatchObject({ content: '喜欢亚麻', vxCaption: { staffId: '陈静' } });
  expect(row.vxDocCaptions.docIds).toHaveLength(2);
  expect(latest()).toBe(row.createdDate);
  boss.ask('vx-mdm-deleteFollowUp', { id });
  expect(latest()).toBe('');
});

test('the last address that was marked is the default one', () => {
  const custId = addCustomer('收件人');
  const add = (detailAddress: string, isDefault: number) =>
    boss.ask('vx-mdm-receiver-addr-save', { custId, ...ADDRESS, detailAddress, isDefault }).val;
  add('一号', 1);
  const second = add('二号', 1);
  add('三号', 0);
  const shown = () =>
    boss
      .ask('vx-mdm-receiver-addr-list', { compId: custId })
      .rows.map((one: Form) => `${one.detailAddress} ${one.isDefault}`);
  expect(shown()).toEqual(['二号 1', '三号 0', '一号 0']);
  boss.ask('vx-mdm-receiver-addr-delete', { id: second });
  expect(shown()).toEqual(['三号 0', '一号 0']);
  const incomplete = { custId, ...ADDRESS, province: '', detailAddress: '四号' };
  expect(boss.post('vx-mdm-receiver-addr-save', incomplete).msg).toBe('请选择省市区');
});
