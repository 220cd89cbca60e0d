/*
 * Builds the read-only web page of one shared purchase, found by the token in its address. The
 * share record says which bill to open, in whose name, and whether money and supplier may appear.
 * The session made from it serves the bill, the captions and the shop head. Goods, price changes
 * and the sum go through the same row builder, so their columns stay in line.
 */
import { fullBill } from '../bill/saleBill';
import type { Bill } from '../core/billKinds';
import { escaped, typed } from '../core/documents/html';
import type { Session } from '../core/people/session';
import { shownMoney } from '../core/places/shownMoney';
import { caption } from '../core/records/captions';
import { row } from '../core/records/db';
import { get, type Rec } from '../core/records/record';
import { sayDay } from '../core/texts/say';
import { readersLanguage } from '../print/printDelivery';
import { priceChanges } from '../print/printReceipt';
import { wordsIn } from '../print/printWords';
import { customerPage, shopHead } from './customerPage';

const TITLE = '采购单';

const STYLE = `<style>
table { width: 100%; margin-top: 16px; border-collapse: collapse; font-size: 14px }
td, th { padding: 8px 4px; border-bottom: 1px solid #8884; text-align: left }
td:nth-child(n+3), th:nth-child(n+3) { text-align: right; white-space: nowrap }
</style>`;

/** What a supplier opens, or whoever else a purchase was shared with. */
export function purchasePage(token: string) {
  // An unknown token and a share whose flag is no longer 1 both find nothing, and end in the same
  // answer.
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'sharedPurchase' AND flag = 1
     AND json_extract(data, '$.token') = ?`,
    token,
  );
  if (!found) return customerPage(TITLE, '<header><p>此单据不存在或已停止分享。</p></header>');
  const { billId, showsMoney, showsSupplier, ...shared } = JSON.parse(
    found.data,
  ) as Rec<'sharedPurchase'>;
  const { unitId, shopId, createdBy: userId } = shared;
  // The reader has no login, so the bill is read in the name of whoever shared it, within that
  // unit and shop, but not as a boss.
  const session: Session = { id: '', unitId, shopId, userId, isBoss: false, origin: '' };
  const { main, details } = fullBill(get('purchase', billId, session) as Bill, session);
  // Values go into the cells as they are, so text has to pass through typed before it gets here.
  const cells = (values: unknown[], tag = 'td') =>
    `<tr>${values.map((html) => `<${tag}>${html}</${tag}>`).join('')}</tr>`;
  // Gives a list instead of a string: spread into a row it adds one cell or none, so every row has
  // four columns with money and three without.
  const money = (sum: number) => (showsMoney ? [shownMoney(sum, session)] : []);
  const lines = details.map((line) =>
    cells([
      typed(`${line.dresCode} ${line.dresName}`),
      typed(
        `${caption('colorId', line.colorId, session)} ${caption('sizeId', line.sizeId, session)}`,
      ),
      line.num,
      ...money(line.money),
    ]),
  );
  // With these, the goods come to the sum.
  const changes = showsMoney ? priceChanges({ main, details }, main.due, true) : [];
  const sayOnPaper = wordsIn(readersLanguage());
  // The two empty cells stand for specification and quantity, which keeps the change in the money
  // column.
  const others = changes.map(([word, change]) =>
    cells([typed(sayOnPaper(word)), '', '', ...money(change)]),
  );
  const head = ['货品', '规格', '数量', ...(showsMoney ? ['金额'] : [])];
  const about = `<h2>采购单 ${escaped(main.billNo)}</h2>
${main.flag === 1 ? '' : '<p>已作废</p>'}
<p>${typed(sayDay(main.proDate))}</p>
${showsSupplier ? `<p>供应商：${typed(main.compName)}</p>` : ''}`;
  return customerPage(
    TITLE,
    `${STYLE}${shopHead(session, about)}
<table>${cells(head, 'th')}${[...lines, ...others].join('')}
${cells(['合计', '', main.totalNum, ...money(main.due)])}</table>`,
  );
}
