/*
 * Shows an owner a chain's request to see the reports of his shops, and takes his answer. A record
 * with flag 1 is waiting; the answer stores the allowed shops on it and sets the flag to 0, which
 * makes room for the next waiting one.
 */
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, bossOnly } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { find, records, update } from '../../core/records/record';
import { say } from '../../core/texts/say';

const REPORTS = ['销售日报', '商品销售排行', '库存汇总', '会员消费分析'];

const openRequest = (session: Session) => records('reportRequest', { flag: 1 }, session)[0];

/** The head office of a chain asks an owner for his shops' reports. */
const request: Handler = (_form, session) => {
  // Whoever isn't the boss gets the same empty answer as when nothing is waiting.
  const open = session.isBoss ? openRequest(session) : undefined;
  if (!open) return {};
  const { chainName, chainUniCode, shopIds } = open;
  const rows = (shopIds as number[]).map((shopId) => ({
    shopId,
    shopName: find('shop', shopId, session)?.name,
  }));
  return { chainName, chainUniCode, rows };
};

/**
 * A shop counts only if the chain asked for it and the answer is exactly 'allowed'. Asked for 11
 * and 12, an answer allowing 11 and 13 stores [11] and returns 1. With none allowed the request is
 * closed all the same.
 */
const audit: HandlerOf<'vx-rofa-report-shop-permissions-audit'> = (
  { items, chainUniCode },
  session,
) => {
  // The same chain may have asked before.
  const asked = records('reportRequest', { chainUniCode: String(chainUniCode) }, session).at(-1);
  if (!asked) refuse('该申请已撤回');
  const answers: Fields<'shopId' | 'auditResult'>[] = items ?? [];
  const allowed = answers
    .filter(
      ({ shopId, auditResult }) => auditResult === 'allowed' && asked.shopIds.includes(shopId),
    )
    .map(({ shopId }) => shopId);
  // Flag 0: it is answered, and comes no more.
  update('reportRequest', asked.id, { flag: 0, allowed }, session);
  return { val: allowed.length };
};

export default {
  'vx-rofa-report-shop-permissions-request': request,
  'vx-rofa-report-shop-permissions-reportNameList': () => ({
    rows: REPORTS.map((name) => ({ name: say(name) })),
  }),
  'vx-rofa-report-shop-permissions-audit': allow(bossOnly, audit),
} satisfies Handlers;
