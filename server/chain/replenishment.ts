import { Features } from '../../src/core/rights/Features';
import { plainName } from '../../src/core/texts/plainName';
import { ReplenishmentType } from '../../src/statistics/tags/smartTagRule';
import { daily } from '../core/background/daily';
import type { Fields } from '../core/forms/form';
import { peopleWith } from '../core/people/people';
import { refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { caption } from '../core/records/captions';
import { annotate, find, insert, type Rec, records, settingOf } from '../core/records/record';
import { allStyles, type Style } from '../goods/styleFilter';
import { doneReceipts } from '../purchase/receipts';
import { lineKey, skuKey } from '../stock/openGoods';
import { lastDays, SALES_DAYS, smartTagRule, suggestions } from '../stock/replenishment';
import { ASK_BILL, type AskedLine } from './askBills';
import { offeredOrigins, skusOf, type UpstreamSku } from './upstreamGoods';
import { asUpstream, type Upstream, type UpstreamType, upstreamsOf } from './upstreams';

const ASK_RULE = 'chainAskRule';
/** For how many days the shop can stock up. */
const PLAN_DAYS = [3, 7, 15];
const USUAL_DAYS = 7;

export const askRule = (session: Session) => ({
  planDays: Number(settingOf(ASK_RULE, session).planDays) || USUAL_DAYS,
});

export const ASK_RULE_SETTING = ASK_RULE;

export function checkedRule({ planDays }: Fields<'planDays'>) {
  if (!PLAN_DAYS.includes(Number(planDays))) refuse('备货天数不正确');
  return { planDays: Number(planDays) };
}

/** Goods of the upstream that the shop should ask for, by his codes and names. */
export interface Proposal extends UpstreamSku {
  tenantSpuId: number;
  code: string;
  name: string;
  docId: string;
  proposalNum: number;
  /** What the shop has, and what is on its way. */
  stockNum: number;
  comingNum: number;
}

/** The shop's goods that came from the upstream, with the style as he has it. */
function stylesFrom(there: Session, session: Session) {
  const origins = new Map<number, Style>();
  for (const style of allStyles(session).values()) {
    const [origin] = style.flag === 1 ? offeredOrigins(style, there) : [];
    if (origin) origins.set(style.id, origin);
  }
  return origins;
}

/** Pieces that the shop has asked for and that aren't in stock yet. */
function askedNums({ suppId }: Upstream, there: Session, session: Session) {
  const asked = new Map<string, number>();
  const askDateGte = lastDays(SALES_DAYS).startDate;
  const { shopId } = session;
  const takenIn = doneReceipts(session);
  const isComing = ({ distBillId }: Rec<'chainAskBill'>) =>
    !distBillId || (!takenIn.has(distBillId) && find('sale', distBillId, there)?.flag === 1);
  const bills = records(ASK_BILL, { shopId, suppId, askDateGte, flag: 1 }, session);
  for (const { details } of bills.filter(isComing)) {
    for (const line of details as AskedLine[]) {
      const key = skuKey(line);
      asked.set(key, (asked.get(key) ?? 0) + (line.sentNum ?? line.num));
    }
  }
  return asked;
}

const isCalled = (name: string) => {
  const word = plainName(name);
  return (other: string) => plainName(other) === word;
};

/** What the shop should ask of an upstream, by what it sold. Colours and sizes are known by their names. */
export function proposals(upstream: Upstream, session: Session): Proposal[] {
  const there = asUpstream(upstream, session);
  const origins = stylesFrom(there, session);
  if (!origins.size) return [];
  const rule = {
    ...smartTagRule(session),
    ...askRule(session),
    replenishmentRule: { type: ReplenishmentType.ByPlannedSales },
  };
  const asked = askedNums(upstream, there, session);
  const found = new Map<string, Proposal>();
  for (const own of suggestions(session, new Set(origins.keys()), rule)) {
    const style = origins.get(own.tenantSpuId) as Style;
    const isColor = isCalled(caption('colorId', own.colorId, session));
    const isSize = isCalled(caption('sizeId', own.sizeId, session));
    const sku = skusOf(style, there).find(
      ({ colorName, sizeName }) => isColor(colorName) && isSize(sizeName),
    );
    if (!sku) continue;
    const { id: tenantSpuId, code, name, docId } = style;
    const key = skuKey({ ...sku, tenantSpuId });
    const askedNum = asked.get(key) ?? 0;
    const proposalNum = own.replenishNum - askedNum;
    if (proposalNum <= 0) continue;
    const comingNum = sum([own.puringNum, own.movingNum, askedNum]);
    const { stockNum } = own;
    found.set(key, {
      tenantSpuId,
      ...sku,
      code,
      name,
      docId: String(docId ?? ''),
      proposalNum,
      stockNum,
      comingNum,
    });
  }
  return [...found.values()];
}

// --- What the daily work keeps of them --------------------------------------------------------------

const OPEN = 1;
/** The flag of a record that somebody has dropped. */
const DROPPED = -1;

function tellShop(num: number, type: UpstreamType, session: Session) {
  const message = {
    title: '补货提醒',
    content: `有${num}个颜色尺码建议向上游要货`,
    tagOne: 'chainReplenProposal',
    readFlag: 0,
    createdBy: 0,
    body: { isWr: type === 'link' },
  };
  for (const { userId } of peopleWith([Features.apply.add], session.shopId, session)) {
    insert('message', { ...message, userId }, session);
  }
}

/**
 * What is still wanted keeps its record, what no longer is loses it. What somebody has dropped stays away
 * until more is wanted, or until it wasn't wanted for a while.
 */
function noteProposals(session: Session, bizDate: string) {
  const { shopId } = session;
  const recordsWith = (flag: number) =>
    new Map(
      records('chainReplen', { shopId, turnChainAskBill: OPEN, flag }, session).map((one) => [
        [one.suppId, lineKey(one)].join(),
        one,
      ]),
    );
  const open = recordsWith(1);
  const dropped = recordsWith(DROPPED);
  const { planDays } = askRule(session);
  for (const upstream of upstreamsOf(session)) {
    const { suppId, type } = upstream;
    let added = 0;
    for (const { comingNum: _coming, ...proposal } of proposals(upstream, session)) {
      const key = [suppId, skuKey(proposal)].join();
      const fields = { ...proposal, suppId, type, planDays, bizDate };
      const known = open.get(key);
      const refused = dropped.get(key);
      if (!known && refused && proposal.proposalNum <= refused.proposalNum) {
        dropped.delete(key);
        continue;
      }
      open.delete(key);
      if (known) annotate('chainReplen', known.id, fields, session);
      else insert('chainReplen', { ...fields, turnChainAskBill: OPEN }, session);
      if (!known) added += 1;
    }
    if (added) tellShop(added, type, session);
  }
  for (const { id } of [...open.values(), ...dropped.values()]) {
    annotate('chainReplen', id, { flag: 0 }, session);
  }
}

daily({
  name: 'chainReplen',
  hour: 6,
  work(unit, day) {
    for (const { id: shopId } of records('shop', { flag: 1 }, unit)) {
      const session = { ...unit, shopId };
      if (upstreamsOf(session).length) noteProposals(session, day);
    }
  },
});
