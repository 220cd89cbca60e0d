/*
 * Tests the assistant through the same requests that the application sends, against a test shop
 * with sales. Answers are written after the sending request has returned, so answerTo asks for the
 * history until the reply is there. Figures are compared with those of the reports they come from,
 * not with fixed numbers. The tests share one shop and the conversation `talk`, so messages pile
 * up and only the newest is read.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Form, Session } from '../core/people/session';
import { update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const [BOSS, MANAGER] = ['13800000001', '13800000002'];
/**
 * A session made by hand, for changing a record directly instead of by a request.
 */
const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' } as Session;

// Sales in both shops.
beforeAll(() => openTestShop({ sales: 60 }));
afterAll(closeTestShop);

async function answerTo(text: string, fields = {}) {
  const { ask } = logIn();
  ask('vx-assistant-send', { conversationId: 'talk', text, ...fields });
  let answer: Form | undefined;
  // The question is stored at once and is the last row until the reply follows, so the role tells
  // whether to go on waiting. No stream is open here, so the pauses for a reader fall away.
  await vi.waitFor(() => {
    answer = ask('vx-assistant-history', { conversationId: 'talk' }).rows.at(-1);
    expect(answer?.role).toBe('assistant');
  });
  return answer as Form;
}

/**
 * Two decimals at least, with commas: 1234.5 becomes ¥1,234.50.
 */
const money = (sum: number) => `¥${sum.toLocaleString('en', { minimumFractionDigits: 2 })}`;

test('the week’s sales are those of the diary, in all shops and each one', async () => {
  const { salesQuota, salesQuotaShops } = logIn().ask('vx-rofa-trend-diary', { timeKind: 2 });
  // The question mark is left out on purpose of the comparison: signs don't count in matching.
  const { text, cards } = await answerTo('本周销售怎么样');
  expect(text).toContain(`**${money(salesQuota.salesMoney.current)}**`);
  for (const { shopName, salesMoney } of salesQuotaShops) {
    expect(text).toContain(`| ${shopName} | ${money(salesMoney.current)} |`);
  }
  // The card's first row is the money, the second the pieces.
  expect(cards[0].rows[1]).toEqual({
    label: '件数',
    value: String(salesQuota.salesNum.current),
  });
});

test('best sellers and unsold goods are those of their reports', async () => {
  const { ask } = logIn();
  // The Swedish form of a date is year-month-day, as the report's form takes it.
  const day = (ago: number) => new Date(Date.now() - ago * 86_400_000).toLocaleDateString('sv');
  const sold = ask('vx-rofa-fetchMatStatisticsSalesData', {
    proDateGte: day(29),
    proDateLte: day(0),
    orderBy: 'totalNum desc',
  });
  expect((await answerTo('What sold best in the last 30 days?', { locale: 'en' })).text).toContain(
    `with ${sold.rows[0].totalNum} pieces`,
  );
  // The test shop may have no unsold goods, and then another sentence is expected.
  const { total } = ask('vx-rofa-fetchMatStatisticsUnsalesData');
  expect((await answerTo('哪些货品滞销了？')).text).toContain(
    total ? `**${total}** 款` : '没有滞销',
  );
});

test.each([
  ['zh-Hant-TW', '滯銷'],
  ['ja', '滞留'],
  ['th', 'สินค้าค้าง'],
  ['ru', 'залежавш'],
  ['es', 'parado'],
  ['ka', 'ჩაწოლილ'],
])('the application speaks %s, and so does the assistant', async (locale, words) => {
  const { ask } = logIn();
  const questions: string[] = ask('vx-assistant-suggestions', { locale }).rows;
  // The suggestions keep one order in all languages: 2 is the question about unsold goods, 0 that
  // about the week.
  const { text } = await answerTo(questions[2], { locale });
  expect(text).toMatch(new RegExp(words));
  expect(text).toMatch(/人民路店.*万象城店/);
  const sold = await answerTo(questions[0], { locale });
  // Shop names stay as they were entered, so they are taken out before looking for Chinese left
  // untranslated.
  const own = JSON.stringify([sold.text, sold.cards]).replace(/万象城店|人民路店/g, '');
  // Traditional Chinese and Japanese use these characters themselves.
  if (locale !== 'zh-Hant-TW' && locale !== 'ja') expect(own).not.toMatch(/[\u4e00-\u9fff]/);
});

test('what it can’t know it doesn’t make up', async () => {
  expect((await answerTo('明年会更好吗？')).text).toContain('没有接入文本服务');
});

test('nobody else reads or changes the owner’s conversations', async () => {
  await answerTo('明天呢？');
  expect(logIn(MANAGER).post('vx-assistant-conversations').msg).toContain('权限');
  // With this role a new login passes the right. The empty lists below then show that
  // conversations belong to a person, rather than that the request was refused.
  update('hr_staff', 102, { roleCodes: 'gm' }, OWNER);
  const other = logIn(MANAGER);
  expect(other.ask('vx-assistant-conversations').rows).toEqual([]);
  expect(other.ask('vx-assistant-history', { conversationId: 'talk' }).rows).toEqual([]);
  expect(other.ask('vx-assistant-history', { conversationId: '-1' }).rows).toEqual([]);
  // The manager's `talk` is another record than the owner's, since a conversation is found by its
  // name and its user.
  other.ask('vx-assistant-rename', { conversationId: 'talk', title: '别人的' });
  const [own] = logIn(BOSS).ask('vx-assistant-conversations').rows;
  expect(own.title).not.toBe('别人的');
});
