import { afterAll, beforeAll, expect, test } from 'vitest';
import { dateText } from '../../core/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';
const OTHER_SHOP = '13800000004';

beforeAll(() => openTestShop({ sales: 60 }));
afterAll(closeTestShop);

test('money that the home screen covers up is not in its answer', () => {
  const year = { startDate: '2000-01-01', endDate: '2099-12-31' };
  const figures = (account?: string) => {
    const { salesDiary, clssDiarys, invDiary } = logIn(account).ask('vx-rofa-index-diary', year);
    const { purMoney, stockMoney, stockNum } = invDiary;
    const isTold = [salesDiary.totalMoney, clssDiarys.length, purMoney, stockMoney].map(Boolean);
    return { isTold, stockNum };
  };
  const boss = figures();
  expect(boss.isTold).toEqual([true, true, true, true]);
  expect(figures(CLERK)).toEqual({ ...boss, isTold: [false, false, false, false] });
});

test('customers are counted as their lists have them, and new ones where they were added', () => {
  const boss = logIn();
  const counted = () => boss.ask('vx-rofa-index-diary').userCustSumDiary;
  const listed = () => ({
    sumNum: boss.ask('vx-mdm-user-cust-list', { flag: 1 }).total,
    recentBirthNum: boss.ask('vx-mdm-customerListByBirth').total,
  });
  const before = counted();
  const birthday = `1996${dateText().slice(4)}`;
  const person = { userName: '别店客', mobile: '13611110001', birthday };
  logIn(OTHER_SHOP).ask('vx-mdm-saveCustomer', person);
  const { addNum, sumNum, recentBirthNum } = before;
  const now = { addNum, sumNum: sumNum + 1, recentBirthNum: recentBirthNum + 1 };
  expect(counted()).toEqual(now);
  expect(now).toMatchObject(listed());
  const data = [{ ownerId: 1, code: 'client_search_diffby_shop', val: '1' }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '7', data });
  expect(counted()).toMatchObject(listed());
  expect(counted().recentBirthNum).toBeLessThan(now.recentBirthNum);
});
