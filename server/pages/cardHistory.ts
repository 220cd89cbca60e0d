import { isGiftLine } from '../../src/bill/giftLine';
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import { CustomerBillType } from '../../src/customer/customerTypes';
import { linesOf } from '../bill/billLines';
import type { Bill, BillKind, Line } from '../core/billKinds';
import { escaped, typed } from '../core/documents/html';
import type { Fields } from '../core/forms/form';
import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import { shownMoney } from '../core/places/shownMoney';
import { amount } from '../core/records/amounts';
import { caption } from '../core/records/captions';
import { type Rec, roundMoney } from '../core/records/record';
import { say, sayCount, sayDay } from '../core/texts/say';
import { bizTypeOf, movesOf, scoreMoves, scoreTitle } from '../customer/partyMoves';
import { goodsMoney } from '../customer/tellHolder';
import { styleOf } from '../goods/styles';
import { readersLanguage } from '../print/printDelivery';
import { priceChanges } from '../print/printReceipt';
import { type Word, wordsIn } from '../print/printWords';
import { ticketsOf } from '../sale/tickets';
import { pictureAddress } from './customerPage';

const STYLE = `<style>
.move { display: flex; gap: 12px; padding: 10px 0; border-top: 1px solid var(--page) }
.move > :nth-last-child(2) { flex: 1 } .move > :last-child { text-align: right; white-space: nowrap }
.move b, .move small { padding: 0 } .move img { width: 56px; height: 56px; object-fit: cover }
.history summary::after { margin-top: -32px } h3 { display: flex; margin: 16px 0 8px; font-size: 16px } h3 span { flex: 1 }
</style>`;

const MOST = 50;

const signed = (change: number, text: string) => (change > 0 ? `+${text}` : text);

const row = (
  title: string,
  { proDate, shopId }: { proDate?: string; shopId?: number },
  figures: string,
  session: Session,
) => {
  const place = [typed(sayDay(proDate)), typed(caption('shopId', shopId, session))];
  return `<div class="move"><div>${title}<small>${place.join(' ')}</small></div><div>${figures}</div></div>`;
};

function scoreRows(custId: number, session: Session) {
  return scoreMoves(custId, session)
    .slice(0, MOST)
    .map((move) => {
      const change = signed(move.score, sayCount(move.score));
      return row(scoreTitle(move), move, `<b>${escaped(change)}</b>`, session);
    });
}

const OF_SALES: Record<number, string> = {
  [CustomerBillType.collectMoney]: '还款',
  [CustomerBillType.saleReturn]: '退货',
};
const OF_GIFTS: Record<number, string> = {
  [RechargeBillSrcType.billedCash]: '消费返现',
  [RechargeBillSrcType.referralReward]: '推荐奖励',
};
const OTHERS: Partial<Record<BillKind, string>> = {
  timesCard: '次卡',
  svipBill: '付费会员',
};

function titleOfMove(record: Rec, custId: number) {
  if (record.id === custId) return '期初余额';
  const bill = record as Bill;
  if (bill.kind === 'sale') return OF_SALES[bizTypeOf(bill)] ?? '消费';
  if (bill.kind === 'recharge') return OF_GIFTS[bill.srcType] ?? '储值充值';
  if (bill.kind === 'order') return say('定金');
  return OTHERS[bill.kind] ?? '余额调整';
}

/** His own money and what the shop gave him, by the record that moved either. */
function balanceRows(custId: number, session: Session) {
  const gifts = new Map(movesOf(custId, ['gift'], session).map((move) => [move.id, move.num]));
  return movesOf(custId, ['stored', 'balance', 'gift'], session)
    .map(({ id, num, record }) => {
      const gift = roundMoney(gifts.get(id) ?? 0);
      return { record, gift, own: roundMoney(num - gift) };
    })
    .filter(({ gift, own }) => gift || own)
    .reverse()
    .slice(0, MOST)
    .map(({ record, gift, own }) => {
      const money = (change: number) => escaped(signed(change, shownMoney(change, session)));
      const given = gift && `<small><span>赠金</span> ${money(gift)}</small>`;
      const figures = `${own ? `<b>${money(own)}</b>` : ''}${given || ''}`;
      const { proDate = record.createdDate, shopId } = record;
      return row(titleOfMove(record, custId), { proDate, shopId }, figures, session);
    });
}

const nameOf = (line: Line, session: Session) =>
  (['colorId', 'sizeId'] as const).map((field) => caption(field, line[field], session)).join(' ');

function purchases(customer: Rec<'sc_user_cust'>, session: Session) {
  const sayOnPaper = wordsIn(readersLanguage());
  const showsPictures = shopParam('rofa_vip_card_hide_bill_pics', session) === '0';
  return ticketsOf(customer)
    .filter(({ kind }) => kind === 'sale')
    .flatMap((sale) => {
      const lines = linesOf(sale.id).map((line) => {
        const style = styleOf(line.tenantSpuId, session);
        const [picture] = String(style?.docId ?? '').split(',');
        const image = picture && `<img src="${pictureAddress(picture)}" alt="" loading="lazy">`;
        const side = showsPictures && image ? `<div class="picture">${image}</div>` : '';
        const money = isGiftLine(line) ? '赠品' : escaped(shownMoney(line.money, session));
        return `<div class="move">${side}<div>${typed(style?.name)}<small>${typed(nameOf(line, session))}</small></div>
<div>${money}<small>×${escaped(Math.abs(line.num))}</small></div></div>`;
      });
      // A debt that was paid is no purchase.
      if (!lines.length) return [];
      const byPass = amount(sale.timesCardDeductionMoney);
      const due = byPass || goodsMoney(sale as Bill);
      const bill = { main: { ...(sale as Bill), verified: 0 }, details: linesOf(sale.id) };
      const others: [Word, number][] = byPass
        ? [['timesCardPay', byPass]]
        : priceChanges(bill, due);
      const changes = others.map(([word, change]) => {
        const cells = [typed(sayOnPaper(word)), escaped(shownMoney(change, session))];
        return `<div class="move"><div>${cells.join('</div><div>')}</div></div>`;
      });
      const money = escaped(shownMoney(due, session));
      return `<h3><span>${typed(sayDay(sale.proDate))}</span>${money}</h3>${[...lines, ...changes].join('')}`;
    });
}

const section = (title: string, rows: string[]) =>
  `<details class="history"><summary><b>${title}</b></summary><section>${rows.join('') || '<p class="note">暂无记录</p>'}</section></details>`;

/** What became of his points and his money and what he bought, as far as the shop's card shows it. */
export function cardHistory(
  customer: Rec<'sc_user_cust'>,
  {
    showScoreFlow = 1,
    showBalFlow = 1,
    showConsRecord = 1,
  }: Fields<'showScoreFlow' | 'showBalFlow' | 'showConsRecord'>,
  session: Session,
) {
  return [
    STYLE,
    Number(showScoreFlow) && section('积分明细', scoreRows(customer.id, session)),
    Number(showBalFlow) && section('余额明细', balanceRows(customer.id, session)),
    Number(showConsRecord) && section('消费记录', purchases(customer, session)),
  ]
    .filter(Boolean)
    .join('');
}
