import { type ParameterOwner, standardValue } from '../../../src/core/parameters/parameters';
import { UNSOLD } from '../../bill/unsold';
import type { Bill, BillKind, Line } from '../../core/billKinds';
import { rows } from '../../core/records/db';
import type { Counted, Flow } from '../../core/records/ledger';
import type { Rec } from '../../core/records/record';
import type { Kind } from '../../core/records/recordFields';
import type { Sku } from '../../stock/openGoods';
import { grouped } from './sums';

export const businessOf = (shopId: number) =>
  rows<{ unitId: number }>('SELECT unitId FROM rec WHERE id = ?', shopId)[0].unitId;

/** What bills of older programs don't say yet. */
const UNSAID = { grouponPaid: 0, prepaid: 0, depositUsed: 0 };

export type PaperBill = Bill & typeof UNSAID;

type Follower = Pick<Line, 'bill' | 'relId' | 'num'>;

/** All that a business has written down: its records as they were saved, and the lines of its bills. */
export class Papers {
  private readonly known = new Map<Kind, Rec[]>();
  private readonly lines: Map<number, Line[]>;
  private readonly back: Map<number, Follower[]>;

  constructor(
    readonly unitId: number,
    readonly day: string,
  ) {
    const all = rows<Line & { flag: number }>(
      `SELECT *, json_extract(data, '$.offMoney') offMoney,
         json_extract(data, '$.couponOff') couponOff FROM line WHERE unitId = ?
       ORDER BY json_extract(data, '$.place'), id`,
      unitId,
    );
    this.lines = grouped(all, ({ bill }) => bill);
    // Which sale had sold goods that came back without it stands nowhere else than in the books.
    const loose = rows<Follower>('SELECT bill, soldLine relId, -num num FROM returnedPiece');
    this.back = grouped(
      [...all.filter(({ flag, relId }) => flag === 1 && relId), ...loose],
      ({ relId }) => relId,
    );
  }

  /** All records of a kind, those that are cancelled, stopped or deleted too. */
  every(kind: BillKind): PaperBill[];
  every<K extends Kind>(kind: K): Rec<K>[];
  every(kind: Kind): Rec[] {
    const found =
      this.known.get(kind) ??
      rows<{ data: string }>(
        'SELECT data FROM rec WHERE kind = ? AND unitId = ? ORDER BY id',
        kind,
        this.unitId,
      ).map(({ data }) => ({ ...UNSAID, ...JSON.parse(data) }));
    this.known.set(kind, found);
    return found;
  }

  /** Without sales of which nothing was paid yet. */
  inForce(kind: BillKind): PaperBill[];
  inForce<K extends Kind>(kind: K): Rec<K>[];
  inForce(kind: Kind): Rec[] {
    return this.every(kind).filter(
      ({ flag, settledAs }: Rec) => flag === 1 && settledAs !== UNSOLD,
    );
  }

  /** Bills of the day, of some shops. */
  today = (kind: BillKind, shops: readonly number[]) =>
    this.inForce(kind).filter(
      ({ shopId, proDate }) => shops.includes(shopId) && proDate === this.day,
    );

  linesOf = ({ id }: Bill) => this.lines.get(id) ?? [];

  /** Lines on which goods of another line came: those that were sold came back, those that were ordered were delivered. */
  followersOf = ({ id }: Line) => this.back.get(id) ?? [];

  /** What somebody has set for the shop or the business, or else what is usual. */
  setting(code: string, shopId: number) {
    const owners: [ParameterOwner, number][] = [
      ['shop', shopId],
      ['unit', this.unitId],
    ];
    const saved = owners.map(([owner, ownerId]) =>
      this.every('param').find(
        (one) => one.code === code && one.owner === owner && one.ownerId === ownerId,
      ),
    );
    return saved.find(Boolean)?.val ?? standardValue('shop', code) ?? standardValue('unit', code);
  }

  /** What openings, top-ups and the like brought stands nowhere else than in the books. */
  booked = ({ id }: Rec, what: Counted) =>
    rows<Required<Flow>>('SELECT * FROM flow WHERE bill = ? AND what = ?', id, what);

  /** Goods that were stopped, deleted or taken up again after the day, with their state at its end. */
  switchedSince = () =>
    new Map(
      rows<{ styleId: number; flag: number }>(
        'SELECT styleId, flag, min(id) FROM formerState WHERE day > ? GROUP BY styleId',
        this.day,
      ).map(({ styleId, flag }) => [styleId, flag]),
    );

  /** What came out when a stock check was processed. */
  counted = ({ id }: Rec<'checkPlan'>) =>
    rows<Sku & { diffNum: number }>('SELECT * FROM checkResult WHERE plan = ?', id);
}
