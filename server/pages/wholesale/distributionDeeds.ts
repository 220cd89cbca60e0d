/*
 * Plays an upstream towards a shop that buys from it: sends a batch of styles, changes a bill
 * already sent or withdraws one. A new batch goes through the selling helpers, while changing and
 * withdrawing pick from the latest bills and make their calls with the seller's session. A code in
 * the answer means refusal, and its message becomes the sentence shown.
 */
import { randomUUID } from 'node:crypto';
import { times } from '../../../src/core/numbers/DecimalMath';
import { linesOf } from '../../bill/billLines';
import { callAs } from '../../call';
import { escaped } from '../../core/documents/html';
import { amount, sum } from '../../core/records/amounts';
import { get, type Rec, records } from '../../core/records/record';
import type { PageForm } from '../PageForm';
import type { Deed, Trade } from './Deed';
import { sellGoods, skus, wholeNumber } from './sellingDeeds';

/**
 * Takes the last 20 and turns them round, so that the last one is offered first.
 */
const sentBills = ({ buyer, session }: Trade) =>
  records('sale', { compId: buyer.id, flag: 1 }, session).slice(-20).reverse();

const billField = (trade: Trade) =>
  `<select name="bill">${sentBills(trade)
    .map(({ id, billNo, proDate, totalNum }) => {
      const name = `${billNo} ${proDate} ${totalNum}件`;
      return `<option value="${id}">${escaped(name)}</option>`;
    })
    .join('')}</select>`;

/** So many styles in all their colours and sizes, beginning with one of them. */
function send({ styles, num }: PageForm, trade: Trade) {
  const byStyle = new Map<number, Rec<'dres_style_detail'>[]>();
  for (const sku of skus(trade)) {
    byStyle.set(sku.tenantSpuId, [...(byStyle.get(sku.tenantSpuId) ?? []), sku]);
  }
  // The map keeps the order in which styles first came, so 3 means the first three found, each
  // with all its SKUs. A blank number counts as 1.
  const chosen = [...byStyle.values()].slice(0, wholeNumber(styles)).flat();
  return sellGoods(
    chosen.map((sku) => [sku, wholeNumber(num)]),
    trade,
  );
}

/** Other numbers or another price than he wrote at first. */
function change({ bill, num, price }: PageForm, { buyer, session }: Trade) {
  const { id, ver, proDate, shopId, form } = get('sale', bill, session);
  // Only the first line takes the new number, while a given price goes to every line. With 5
  // pieces at 10, a first line comes to 50 and a second of 2 pieces to 20, so the total is 70. A
  // blank price leaves each line its own.
  const details = linesOf(id).map((line, index) => {
    const realPrice = price ? amount(price) : line.realPrice;
    const pieces = index ? line.num : wholeNumber(num);
    return { ...line, num: pieces, price: realPrice, realPrice, money: times(pieces, realPrice) };
  });
  const totalMoney = sum(details.map(({ money }) => money));
  // Id and version are those just read, so the save is about that bill and not a new one.
  const main = { id, ver, hashKey: randomUUID(), shopId, compId: buyer.id, proDate, totalMoney };
  const { payways } = form;
  const changed = { isPend: 0, main, details, payways, fin: { balance: 0 } };
  const { code, msg, data } = callAs(session, 'vx-rofa-saveBill', changed);
  return code ? msg : `${data.billNo}：已修改`;
}

function withdraw({ bill }: PageForm, { session }: Trade) {
  const { code, msg } = callAs(session, 'vx-rofa-cancellationBill', {
    id: bill,
    hashKey: randomUUID(),
  });
  return code ? msg : '已撤回';
}

/** What an upstream does with the bills that its shops take into stock. */
export const distributionDeeds: Record<string, Deed> = {
  send: {
    title: '发一批货',
    fields: () =>
      `<input name="styles" type="number" min="1" value="3"> 款，每个颜色尺码
<input name="num" type="number" value="1"> 件`,
    run: send,
  },
  change: {
    title: '修改已发的单据',
    fields: (trade) =>
      `${billField(trade)} 第一行 <input name="num" type="number" value="5"> 件，单价
<input name="price" type="number" step="0.01" placeholder="不变">`,
    run: change,
  },
  withdraw: { title: '撤回已发的单据', fields: billField, run: withdraw },
};
