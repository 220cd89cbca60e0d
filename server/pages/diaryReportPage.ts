/*
 * Renders a shop's daily report for the person a message was sent to. The token inside the
 * extParams query value leads to the stored message, which names the user, shop and day; that
 * user's session then decides which figures appear and how money is shown. Without a message or a
 * matching person, a short notice is returned instead. Separately, TO_OWN_PAGE is a browser script
 * that moves a hash route into a real path, so #/a?b=1 opens /web/a?b=1.
 */
import { Features } from '../../src/core/rights/Features';
import { HIDDEN } from '../../src/core/texts/hidden';
import { escaped, script, typed } from '../core/documents/html';
import { peopleWith } from '../core/people/people';
import { may } from '../core/people/rights';
import { inMoneyOf } from '../core/places/currencies';
import { atShop } from '../core/places/shopClock';
import { shownMoney } from '../core/places/shownMoney';
import { rows } from '../core/records/db';
import { get, type Rec } from '../core/records/record';
import { sayCount, sayDay } from '../core/texts/say';
import { figuresOfHome } from '../statistics/methods/home';

export const ownPagesPath = '/web/qkh5/';

/** What stands behind the "#" reaches no server. */
export const TO_OWN_PAGE = script(`
const [name, query = ''] = location.hash.replace('#/', '').split('?');
location.replace('/web/' + name + '?' + query);
`);

/**
 * The accent colour goes to the first figure of a list with class main, so the order of figures in
 * the sales card matters.
 */
const STYLE = `<style>
:root { color-scheme: light dark; --text: #222; --page: #f4f5f7; --card: #fff; --accent: #ff5500 }
@media (prefers-color-scheme: dark) { :root { --text: #eee; --page: #111; --card: #1f1f1f } }
body { margin: 0 auto; padding: 20px 16px; max-width: 560px; text-align: left;
  color: var(--text); background: var(--page) }
h1 { margin: 0; font-size: 22px } h2 { margin: 0 0 12px; font-size: 16px }
p { margin: 6px 0 0; color: #888 }
section { margin-top: 14px; padding: 16px; border-radius: 12px; background: var(--card) }
dl { display: grid; grid-template-columns: repeat(auto-fit, minmax(130px, 1fr)); gap: 14px; margin: 0 }
dt { font-size: 13px; color: #888 } dd { margin: 4px 0 0; font-size: 20px; font-weight: 600 }
dl.main div:first-child dd { color: var(--accent) }
li { display: flex; justify-content: space-between; gap: 12px; padding: 8px 0 }
ul { margin: 0; padding: 0; list-style: none }
</style>`;

/** Whom the report was sent to, as long as he works in the shop and may read it. */
function readerOf(token: unknown) {
  // A missing or empty token is looked up as a dash, so it cannot match a message that stores an
  // empty token.
  const [found] = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'message' AND json_extract(data, '$.token') = ?`,
    String(token || '-'),
  );
  if (!found) return;
  const { userId, shopId, unitId, proDate }: Rec = JSON.parse(found.data);
  // The message only says who the reader is. The session is looked up anew at each opening, and
  // when nobody in the list has that userId the result is undefined, just as for an unknown token.
  const people = peopleWith(Object.values(Features.diary), shopId, { unitId });
  const session = people.find((person) => person.userId === userId);
  return session && { session, proDate };
}

/**
 * Numbers are formatted as counts, while text such as formatted money or HIDDEN passes unchanged;
 * both are escaped. Title and names are inserted as they are, so they should stay fixed texts.
 */
const card = (title: string, figures: [name: string, value: unknown][], className = '') =>
  `<section><h2>${title}</h2><dl class="${className}">${figures
    .map(
      ([name, value]) =>
        `<div><dt>${name}</dt><dd>${escaped(typeof value === 'number' ? sayCount(value) : value)}</dd></div>`,
    )
    .join('')}</dl></section>`;

function parsed(text: string | null): { token?: string } {
  try {
    // A missing parameter becomes empty text, which JSON.parse rejects, so the catch answers with
    // an empty object. The text null parses without error, and the second fallback covers it;
    // either way the token can be read off the result.
    return JSON.parse(text ?? '') ?? {};
  } catch {
    return {};
  }
}

export function diaryReportPage({ searchParams }: URL) {
  const reader = readerOf(parsed(searchParams.get('extParams')).token);
  if (!reader) return '<p>日报不存在，或您没有查看权限。</p>';
  // The report is built inside the callback so that its money formatting runs within inMoneyOf.
  return inMoneyOf(reader.session, () => reportFor(reader));
}

/** How a shop's day went: the figures of its home screen, as far as the reader may see them. */
function reportFor({ session, proDate }: NonNullable<ReturnType<typeof readerOf>>) {
  const money = (sum: number) => shownMoney(sum, session);
  // The day comes from the message, so opening an old report later still shows its own day.
  const figures = atShop(session, () => figuresOfHome({ startDate: proDate }, session));
  const { salesDiary, invDiary, userCustSumDiary, clssDiarys } = figures;
  // The two rights act differently: without the first, the sales sum keeps its row but reads
  // HIDDEN; without the second, the purchase row is left out.
  const seesSales = may(Features.homePage.saleSum, session);
  const seesPurchases = may(Features.homePage.purchaseSum, session);
  const classes = clssDiarys.map(
    ({ name, salesNum, salesMoney }) =>
      `<li><span>${typed(name)} × ${sayCount(salesNum)}</span><b>${money(salesMoney)}</b></li>`,
  );
  return `${STYLE}<h1>营业日报</h1>
<p>${typed(get('shop', session.shopId, session).name)} · ${typed(sayDay(proDate))}</p>
${card(
  '销售',
  [
    ['销售额', seesSales ? money(salesDiary.salesMoney) : HIDDEN],
    ['单数', salesDiary.salesBillNum],
    ['件数', salesDiary.salesNum],
  ],
  'main',
)}
${classes.length ? `<section><h2>销售分类</h2><ul>${classes.join('')}</ul></section>` : ''}
${card('客户', [
  ['新增客户', userCustSumDiary.addNum],
  ['客户总数', userCustSumDiary.sumNum],
])}
${card('货品', [
  ['库存件数', invDiary.stockNum],
  ...(seesPurchases ? ([['采购件数', invDiary.purNum]] as [string, unknown][]) : []),
])}`;
}
