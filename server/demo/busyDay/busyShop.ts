import { randomUUID } from 'node:crypto';
import type { RoundMode } from '../../../src/bill/RoundMode';
import type { SaleFormLine } from '../../../src/bill/saleForm';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { plus, round, times } from '../../../src/core/numbers/DecimalMath';
import type { Fields } from '../../core/forms/form';
import { seededRandom } from '../../core/random';
import { dateText, type Rec } from '../../core/records/record';
import { logIn } from '../../testShop';

export const [FIRST, SECOND, OTHER_SHOP] = [11, 12, 21];
const OTHER_UNIT = 2;
export const DAY_MS = 24 * 60 * 60 * 1000;

export const SCALE = 2;
const CASH = '现金';
const PAY_TYPES: Record<string, number> = { 现金: 1, 银行卡: 4, 微信: 128 };

export const sumOf = <Field extends string>(rows: readonly Fields<Field>[], field: Field) =>
  plus(0, ...rows.map((row) => Number(row[field] ?? 0)));

/** What a day with bills in any order can't do. */
export const EXPECTED =
  /作废|不足|已使用|已有退货|已被核销|只剩|已用完|已扫码收款|已在线退给|没有可转移|已变更|已完成|今天已收到|已在单据.*退回/;

/** Somebody at work in a shop, with a session of his own there. */
export function workIn(shopId: number, account?: string, unitId = 1) {
  const person = logIn(account);
  person.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
  const found = person.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows as Rec<'account'>[];
  const accounts = Object.fromEntries(found.map(({ name, id }) => [name, id]));
  return { ...person, shopId, accounts };
}

export type Worker = ReturnType<typeof workIn>;

/** A bill as it was typed. */
export interface Typed {
  main: Fields<'id' | 'proDate' | 'compId' | 'totalMoney'>;
  details: Fields<'num'>[];
  payways: Fields<'payFlag' | 'money'>[];
  fin: Fields<'verifyMoney' | 'balance'>;
  isPend?: number | string;
  pendId?: number;
  /** What vouchers had paid that went back with the goods. */
  vouchersBack?: number;
}

/** A saved bill, with who may change it. */
export interface Saved {
  id: number;
  at: Worker;
  form: Typed;
}

/** Two shops with all that a busy day needs, the same for the same seed. */
export function openBusyShop(seed: number, roundMode: RoundMode) {
  const random = seededRandom(seed);
  const owner = workIn(FIRST);
  const manager = workIn(SECOND, '13800000002');
  const clerk = workIn(FIRST, '13800000003');
  const neighbour = workIn(OTHER_SHOP, undefined, OTHER_UNIT);
  const bosses = [owner, manager];
  const refusals: string[] = [];

  const goods = (servFlag: number) =>
    owner.ask('vx-dres-spu-list', { flags: '1', servFlag, pageSize: 0 })
      .rows as Rec<'dres_style'>[];
  const [service] = goods(1);
  const styles = new Map(goods(0).map((style) => [style.id, style]));
  const skus = (
    owner.ask('vx-syncdata', { table: 'dres_style_detail' }).rows as Rec<'dres_style_detail'>[]
  )
    .filter(({ tenantSpuId }) => styles.has(tenantSpuId))
    .map(({ tenantSpuId, colorId, sizeId }) => ({ tenantSpuId, colorId, sizeId }));
  const suppliers = (owner.ask('vx-mdm-fetchSupplierList', {}).rows as Rec[])
    .slice(0, 3)
    .map(({ id }) => id);
  const customers = ['周杭', '钱塘', '余悦', '萧然'].map(
    (userName): number => owner.ask('vx-mdm-saveCustomer', { userName }).val,
  );

  /** What came of a request; nothing where the server had a reason to refuse it. Who is asked whether to go on does. */
  function attempt(at: Pick<Worker, 'post'>, method: string, given: object) {
    const form = { hashKey: randomUUID(), ...given };
    const asked = at.post(method, form);
    const isQuestion = asked.code === NEEDS_CONSENT;
    const { code, data, msg } = isQuestion
      ? at.post(method, { ...form, consent: asked.msg })
      : asked;
    if (code === 0) return data;
    refusals.push(`${method}: ${msg}`);
    return undefined;
  }

  const saved = new Map<string, Saved[]>();
  const of = (kind: string) => {
    const known = saved.get(kind) ?? [];
    saved.set(kind, known);
    return known;
  };

  /** Some bills are written a day late. */
  const head = <More extends object>({ shopId }: Worker, main?: More) => {
    const isLate = random.chance(0.1);
    const proDate = dateText(new Date(Date.now() - (isLate ? DAY_MS : 0)));
    return { hashKey: randomUUID(), shopId, proDate, ...(main as More) };
  };

  const way = ({ accounts }: Worker, money: number, name = CASH) => ({
    typeId: PAY_TYPES[name],
    accountId: accounts[name],
    money,
    payFlag: 1,
    tallyType: 1,
  });
  const paid = (at: Worker, money: number) =>
    money ? [way(at, money, random.pick([CASH, CASH, '微信', '银行卡']))] : [];

  /** Some pieces of any goods, for a part of their price. */
  function piece(num: number, share = 1): SaleFormLine {
    const sku = random.pick(skus);
    const price = Number(styles.get(sku.tenantSpuId)?.stdprice1) || 100;
    const realPrice = round(price * share, SCALE);
    return { ...sku, num, price, realPrice, money: round(times(realPrice, num), SCALE) };
  }

  return {
    random,
    roundMode,
    owner,
    manager,
    clerk,
    neighbour,
    bosses,
    refusals,
    service,
    styles,
    skus,
    suppliers,
    customers,
    attempt,
    head,
    way,
    paid,
    piece,
    /** Bills of a kind that were saved today. */
    of,
    pickOf: (kind: string) => random.pick(of(kind)) as Saved | undefined,
    keep(kind: string, at: Worker, form: Typed, reply?: { val: number }) {
      if (reply) of(kind).push({ id: reply.val, at, form });
    },
    /** The clerk has others change what he sold. */
    whoMayChange: ({ at }: Saved) => (at === clerk ? owner : at),
  };
}

export type BusyShop = ReturnType<typeof openBusyShop>;
