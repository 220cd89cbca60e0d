/*
 * Answers a shop's requests about ordering from its head office or wholesaler: finding goods
 * there, reading their stock, and listing, opening, saving or cancelling ask bills. Reading goes
 * through readable, where one of several rights is enough, while saving and cancelling each need
 * the right to add. Both lists come from one function and differ only in the upstream type.
 */
import { Features } from '../../../src/core/rights/Features';
import { ANY_DAY, checkShops } from '../../bill/billList';
import { seenDays } from '../../bill/seenDays';
import type { Handlers } from '../../core/forms/handlers';
import { allow, needAny } from '../../core/people/rights';
import { type Handler, refuse } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { hasWord } from '../../core/records/hasWord';
import { once } from '../../core/records/once';
import { type Condition, get, listRecords } from '../../core/records/record';
import { ASK_BILL, cancelAskBill, isUnanswered, saveAskBill } from '../askBills';
import { findByBarcode, listUpstreamGoods, stockThere, upstreamFor } from '../upstreamGoods';
import type { UpstreamType } from '../upstreams';

const { apply, goods } = Features;

/** Reads for whoever has one of these rights. */
const readable =
  (rights: string[], handler: Handler): Handler =>
  (form, session) => {
    // Rights are tested on each call, before the handler reads anything.
    needAny(rights, session);
    return handler(form, session);
  };

/**
 * Looks through the JSON details line by line for the word in a code or name; searchAlso passes
 * the word along with it.
 */
const SAYS = `EXISTS (SELECT 1 FROM json_each(data, '$.details') line WHERE
  ${hasWord("json_extract(line.value, '$.code')", "json_extract(line.value, '$.name')")})`;

/** What the shop asked of its head office, or of its wholesaler. */
const listAskBills = (type: UpstreamType) =>
  readable([apply.check, apply.add], (form, session) =>
    listRecords(ASK_BILL, form, session, {
      where: { shopId: session.shopId, side: 'out', type },
      orderBy: 'askDate desc,billNo desc',
      search: ['billNo', 'suppId', 'ownerId', 'rem'],
      searchAlso: (word): Condition[] => [[SAYS, word]],
      conditions: () => seenDays(ASK_BILL, 'askDate', session),
      sum: ['totalNum', 'sentNum'],
      omit: ['details'],
    }),
  );

const loadAskBill: Handler = ({ id }, session) => {
  const bill = get(ASK_BILL, id, session);
  // An ask bill opens only in the shop that made it, and only from its outgoing side.
  if (bill.shopId !== session.shopId || bill.side !== 'out') refuse('请切换到对应门店后再操作');
  // An unanswered bill is checked with ANY_DAY, so its own date counts only once it has been
  // answered.
  checkShops([bill.shopId], isUnanswered(bill) ? ANY_DAY : bill.askDate, session);
  return withCaptions([bill], session)[0];
};

export default {
  'vx-rofa-chain-spu-getChainSpuList': readable([apply.add, goods.checkInv], listUpstreamGoods),
  'vx-rofa-chain-spu-getChainSpuByBarcode': readable([apply.add], findByBarcode),
  'vx-rofa-chain-spu-inv': readable([apply.add, goods.checkInv], ({ suppId, spuIds }, session) => ({
    rows: stockThere(String(spuIds ?? '').split(','), upstreamFor(suppId, session).there),
  })),

  'vx-rofa-chain-askBill-list': listAskBills('chain'),
  'vx-rofa-chain-link-getLinkAskBillList': listAskBills('link'),
  'vx-rofa-chain-askBill-detail': readable([apply.check, apply.add], loadAskBill),
  'vx-rofa-chain-askBill-save': allow(apply.add, once(saveAskBill)),
  'vx-rofa-chain-askBill-cancel': allow(apply.add, once(cancelAskBill)),
} satisfies Handlers;
