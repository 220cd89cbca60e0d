/*
 * Answers a shop's requests about goods it should ask of an upstream: the proposals themselves,
 * the rule for how many days to stock up, and the kept chainReplen records. Proposals are worked
 * out anew on each call, while the record list shows what the daily work has stored, so the two
 * can differ. Dropping a record marks it in a way that the daily work reads again later.
 */
import { Features } from '../../../src/core/rights/Features';
import { searchFor } from '../../../src/core/texts/searchable';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need } from '../../core/people/rights';
import { type Handler, refuse } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { get, idsIn, listRecords, pageOf, saveSetting, update } from '../../core/records/record';
import { ASK_RULE_SETTING, askRule, checkedRule, proposals } from '../replenishment';
import { upstreamFor } from '../upstreamGoods';

const { add } = Features.apply;

/** The codes are the upstream's: the shop's own words for them would be others. */
const named = <Row extends Fields<'name' | 'colorName' | 'sizeName'>>(row: Row) => ({
  ...row,
  vxCaption: { colorId: row.colorName, sizeId: row.sizeName, tenantSpuId: row.name },
});

/**
 * Search comes before paging, so total and the sum of proposalNum cover all proposals found and
 * not just the page shown.
 */
const listProposals: HandlerOf<'vx-rofa-chain-spu-listReplenishmentProposal'> = (form, session) => {
  need(add, session);
  const isFound = searchFor(form.searchToken);
  const { upstream } = upstreamFor(form.suppId, session);
  const found = proposals(upstream, session).filter(({ code, name }) => isFound(code, name));
  return {
    rows: pageOf(found, form).map(named),
    total: found.length,
    sum: { proposalNum: sum(found.map(({ proposalNum }) => proposalNum)) },
  };
};

/**
 * Newest day first; within a day the open records (1) stand before those with an asking bill (2).
 */
const listRecordsOfShop: Handler<Fields<'searchToken'> & Paged> = (form, session) => {
  need(add, session);
  return listRecords('chainReplen', form, session, {
    where: { shopId: session.shopId },
    orderBy: 'bizDate desc,turnChainAskBill',
    search: ['code', 'name'],
    sum: ['proposalNum'],
    each: named,
  });
};

/**
 * Flag -1 holds the goods back, unlike the 0 that the daily work sets on records no longer wanted.
 * Dropped at 5 pieces, a later proposal of 5 stays away, while one of 6 makes a new record.
 */
const invalidate: HandlerOf<'vx-rofa-chain-replen-invalidBatch'> = (form, session) => {
  const ids = idsIn(form);
  if (!ids.length) refuse('请选择补货记录');
  for (const id of ids) {
    const { shopId, turnChainAskBill } = get('chainReplen', id, session);
    if (shopId !== session.shopId) refuse('请切换到对应门店后再操作');
    if (turnChainAskBill === 2) refuse('补货记录已生成要货单，不能作废');
    update('chainReplen', id, { flag: -1 }, session);
  }
  return { val: ids.length };
};

export default {
  'vx-rofa-chain-spu-listReplenishmentProposal': listProposals,
  'vx-rofa-chain-askRule-get': (_form, session) => askRule(session),
  'vx-rofa-chain-askRule-save': allow(add, (form, session) =>
    saveSetting(ASK_RULE_SETTING)(checkedRule(form), session),
  ),
  'vx-rofa-chain-replen-list': listRecordsOfShop,
  'vx-rofa-chain-replen-invalidBatch': allow(add, invalidate),
} satisfies Handlers;
