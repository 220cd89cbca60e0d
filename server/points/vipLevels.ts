import { DictType } from '../../src/db/DictType';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { onWrite, rows, run, value } from '../core/records/db';
import { total } from '../core/records/ledger';
import { annotate, find, insert, type Rec, records, update } from '../core/records/record';
import { accountOf } from '../standing/account';
import { entriesOf } from '../standing/entries';

/** A level of membership: who has so many points pays so much of the price. */
export interface VipLevel {
  id: number;
  /** Its place, from 0. Customers hold this number. */
  custRank: number;
  custRankName: string;
  /** The points from which on it holds, as text; without any it is given by hand only. */
  scoreValueClause: string;
  discount: number;
}

const MOST_LEVELS = 10;

let cachedLevels = new Map<number, VipLevel[]>();
onWrite((kind) => {
  if (!kind || kind === 'sc_dict') cachedLevels = new Map();
});

export function vipLevels(session: Pick<Session, 'unitId'>): VipLevel[] {
  const { unitId } = session;
  const found = cachedLevels.get(unitId);
  if (found) return found;
  const levels = records('sc_dict', { typeId: DictType.vipRank, flag: 1 }, session as Session)
    .map(({ id, ver, codeValue, codeName, props }) => {
      const { scoreValueClause = '', discount = 1 } = JSON.parse(props || '{}');
      return { id, ver, custRank: codeValue, custRankName: codeName, scoreValueClause, discount };
    })
    .sort((a, b) => a.custRank - b.custRank);
  cachedLevels.set(unitId, levels);
  return levels;
}

/** The highest level that so many points reach. */
export const levelFor = (score: number, levels: readonly VipLevel[]) =>
  levels.findLast(({ scoreValueClause }) => scoreValueClause && score >= Number(scoreValueClause))
    ?.custRank ?? 0;

/** Points lead up to the levels that they reach, and down no further than to the last one that somebody has given. */
function leadTo(reached: number, { id, rank = 0, rise }: Rec<'sc_user_cust'>, session: Session) {
  const from: number = rise?.to === rank ? rise.from : rank;
  const to = Math.max(from, reached);
  annotate('sc_user_cust', id, { rank: to, rise: to > from ? { from, to } : undefined }, session);
}

/** Points that came lead up to the next level; spending them leads nowhere down. */
export function raiseLevel(custId: number, score: number, session: Session) {
  const customer = find('sc_user_cust', custId, session);
  const reached = levelFor(score, vipLevels(session));
  if (customer && reached > (customer.rank ?? 0)) leadTo(reached, customer, session);
}

/** The most points that a customer had at one time, without those of goods that came back. */
export function mostScore(custId: number, since = 0) {
  const moves = new Map(
    rows<{ bill: number; num: number }>(
      `SELECT bill, sum(num) num FROM flow WHERE what = 'score' AND a = ? AND bill > ?
       GROUP BY bill`,
      custId,
      since,
    ).map(({ bill, num }) => [bill, num]),
  );
  const move = (bill: number, num: number) => moves.set(bill, sum([moves.get(bill) ?? 0, num]));
  for (const own of accountOf(entriesOf(custId)).bills.values()) {
    for (const { sale, score, usedScore, endedBy } of own.moves) {
      if (sale <= since) continue;
      move(sale, sum([score, -usedScore]));
      move(endedBy, -score);
      move(own.id, usedScore);
    }
  }
  // What he had at that moment is still his.
  let score = sum([total('score', custId), ...[...moves.values()].map((num) => -num)]);
  let most = Math.max(0, score);
  for (const [, num] of [...moves].sort(([one], [other]) => one - other)) {
    score = sum([score, num]);
    most = Math.max(most, score);
  }
  return most;
}

/** The level follows what became of bills. */
export function settleLevel(custId: number | undefined, session: Session) {
  const customer = find('sc_user_cust', custId, session);
  if (!customer) return;
  const score = mostScore(customer.id, customer.levelSince);
  leadTo(levelFor(score, vipLevels(session)), customer, session);
}

/** By another rule nobody loses his level: it is as if somebody had given it. */
export const keepLevels = ({ unitId }: Session, custId = 0) =>
  run(
    `UPDATE rec SET data = json_remove(data, '$.rise') WHERE kind = 'sc_user_cust' AND unitId = ?1
     AND ?2 IN (0, id) AND json_extract(data, '$.rise') IS NOT NULL`,
    unitId,
    custId,
  );

/** The customers of some shops, or of all, with their points and the level on which they are. */
export const membersOf = (session: Session, shopIds?: number[]) =>
  rows<{ id: number; shopId: number; rank?: number; score: number }>(
    `SELECT id, shopId, json_extract(data, '$.rank') rank,
       ifnull((SELECT sum(num) FROM total WHERE a = rec.id AND what = 'score'), 0) score
     FROM rec WHERE kind = 'sc_user_cust' AND unitId = ?
     AND (? IS NULL OR shopId IN (SELECT value FROM json_each(?)))`,
    session.unitId,
    shopIds ? 1 : null,
    JSON.stringify(shopIds ?? []),
  );

/** Puts customers onto the levels that their points reach by now; those before count for none any more. */
export function settleLevels(session: Session, shopIds?: number[]) {
  const levels = vipLevels(session);
  const levelSince = value('SELECT max(id) FROM rec') ?? 0;
  for (const { id, rank: old, score } of membersOf(session, shopIds)) {
    const rank = levelFor(score, levels);
    if (rank !== old) annotate('sc_user_cust', id, { rank, levelSince }, session);
  }
}

/** A level as a form says it. */
type GivenLevel = Fields<'id' | 'custRankName' | 'scoreValueClause' | 'discount'>;

function checked(given: GivenLevel[]): Omit<VipLevel, 'id' | 'ver'>[] {
  const levels = given.map(({ custRankName, scoreValueClause, discount }, custRank) => ({
    custRank,
    custRankName: String(custRankName ?? '').trim(),
    scoreValueClause: String(scoreValueClause ?? '').trim(),
    discount: Number(discount),
  }));
  const names = new Set(levels.map(({ custRankName }) => custRankName));
  const isWrong = levels.some(
    ({ custRankName, scoreValueClause, discount }, index) =>
      !custRankName ||
      !scoreValueClause ||
      !(Number(scoreValueClause) >= 0) ||
      !(discount > 0 && discount <= 1) ||
      (index > 0 && Number(scoreValueClause) <= Number(levels[index - 1].scoreValueClause)),
  );
  if (!levels.length || levels.length > MOST_LEVELS || isWrong || names.size < levels.length) {
    refuse('会员等级设置有误，请检查后重试');
  }
  // Nobody is below the first level.
  return levels.map((level, index) => (index ? level : { ...level, scoreValueClause: '0' }));
}

type Level = Rec<'sc_dict'>;

/** The levels of a form as they are stored so far: by id, by name and, where no level says an id, by place. */
function knownLevels(given: GivenLevel[], levels: { custRankName: string }[], entries: Level[]) {
  const isNumbered = given.some(({ id }) => Number(id));
  const known = given.map(({ id }) => entries.find((entry) => entry.id === Number(id)));
  const findMore = (isIt: (entry: Level, place: number) => boolean) => {
    for (const place of levels.keys()) {
      known[place] ??= entries.find(
        (entry) => entry.flag === 1 && !known.includes(entry) && isIt(entry, place),
      );
    }
  };
  findMore(({ codeName }, place) => codeName === levels[place].custRankName);
  if (!isNumbered) findMore(({ codeValue }, place) => codeValue === place);
  return known;
}

/**
 * Members keep their level, whatever it is called and wherever it stands now. Where it is gone they have the
 * next one below; and points that reach a higher one lead up to it.
 */
function moveMembers(places: Map<number, number>, session: Session) {
  const levels = vipLevels(session);
  keepLevels(session);
  // Nobody ever had more at one time than came to him in all.
  const all = new Map(
    rows<{ id: number; score: number }>(
      "SELECT a id, sum(num) score FROM flow WHERE what = 'score' AND num > 0 GROUP BY a",
    ).map(({ id, score }) => [id, score]),
  );
  for (const { id, rank: old } of membersOf(session)) {
    const rank = places.get(old ?? 0) ?? 0;
    if (rank !== old) annotate('sc_user_cust', id, { rank }, session);
    if (levelFor(all.get(id) ?? 0, levels) > rank) settleLevel(id, session);
  }
}

/** Takes over the unit's levels. Tells where each former one that is still among them stands now. */
export function saveVipLevels(given: GivenLevel[], session: Session) {
  const entries = records('sc_dict', { typeId: DictType.vipRank }, session).sort(
    (a, b) => a.codeValue - b.codeValue,
  );
  const levels = checked(given);
  const known = knownLevels(given, levels, entries);
  const ended = entries.filter((entry) => !known.includes(entry));
  for (const [place, { custRankName, scoreValueClause, discount }] of levels.entries()) {
    const old = known[place];
    const fields = {
      codeValue: place,
      showOrder: place,
      codeName: custRankName,
      flag: 1,
      props: JSON.stringify({ ...JSON.parse(old?.props || '{}'), scoreValueClause, discount }),
    };
    if (old) update('sc_dict', old.id, fields, session);
    else {
      const head = { typeId: DictType.vipRank, rootId: 0, parentCode: 0, rem: '' };
      insert('sc_dict', { ...head, ...fields }, session);
    }
  }
  // A number stands for one level only, so those that ended stand behind the others.
  for (const [index, { id, codeValue, flag }] of ended.entries()) {
    const place = levels.length + index;
    if (flag === 0 && codeValue === place) continue;
    update('sc_dict', id, { flag: 0, codeValue: place, showOrder: place }, session);
  }

  const stays = new Map<number, number>();
  const places = new Map<number, number>();
  let below = 0;
  for (const entry of entries.filter(({ flag }) => flag === 1)) {
    const place = known.indexOf(entry);
    if (place >= 0) {
      stays.set(entry.codeValue, place);
      below = place;
    }
    places.set(entry.codeValue, below);
  }
  moveMembers(places, session);
  return stays;
}
