import { isGiftLine } from '../../src/bill/giftLine';
import type { SaleForm, SaleFormLine } from '../../src/bill/saleForm';
import { minus, plus, round, times } from '../../src/core/numbers/DecimalMath';
import { roundPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { broughtFrom, offeredOn, roundReturn, takeLatest, worthsOf } from '../sale/lastBought';

/** What of a bought line is exchanged for other sizes or colours that come back on the same bill. */
interface Exchanged {
  num: number;
  /** What each other piece of the line costs. */
  otherPrice: number;
  /** How much more it costs than those bring. */
  dearer: number;
  /** How much activities had taken off those, which its price has as well. */
  offered: number;
}

/** Goods of a style that come back: what they bring, and what activities had taken off. */
interface Returned {
  num: number;
  value: number;
  offered: number;
  /** What they are all listed at, and what they had cost: worn ones may bring less. */
  listed: number;
  cost: number;
}

/**
 * What so many pieces of a line cost that are exchanged, and each of the others. Only the first keep the share of their
 * list price that was paid for what comes back, 0.8 for 80%; the line has the average.
 */
function partsOf(line: SaleFormLine, num: number, share: number, session: Session) {
  const price = Number(line.realPrice);
  const others = minus(Number(line.num), num);
  if (!others) return { money: times(num, price), otherPrice: price };
  const all = times(Number(line.num), price);
  const listed = amount(line.price) || price;
  // Goods that were marked down since cost more than their list price only by the exchange.
  const money = times(num, price > listed ? listed * share : Math.min(price, listed * share));
  const otherPrice = round((all - money) / others, 2);
  // The others cost no more than usual: it is the first ones that are sold without that discount.
  const most = Math.max(roundPrice(listed, session), price);
  if (otherPrice > most) return { money: minus(all, times(others, most)), otherPrice: most };
  return { money, otherPrice };
}

/** The goods of a bill that are exchanged for others of their style. */
export class Exchanges {
  private readonly lines = new Map<SaleFormLine, Exchanged>();

  constructor(
    details: SaleFormLine[],
    private readonly main: Partial<Pick<SaleForm['main'], 'id' | 'compId'>>,
    session: Session,
  ) {
    const goods = details.filter((line) => !isGiftLine(line));
    const taken = new Set(
      goods.flatMap(({ num, tenantSpuId }) => (Number(num) > 0 ? Number(tenantSpuId) : [])),
    );
    const back = this.takenBack(
      goods.filter(({ num, tenantSpuId }) => Number(num) < 0 && taken.has(Number(tenantSpuId))),
      session,
    );
    for (const line of back.size ? goods : []) {
      const returned = back.get(Number(line.tenantSpuId));
      if (!returned?.num || !(Number(line.num) > 0)) continue;
      const num = Math.min(returned.num, Number(line.num));
      const [value, offered] = [returned.value, returned.offered].map(
        (whole) => (whole * num) / returned.num,
      );
      const { listed, cost } = returned;
      const { money, otherPrice } = partsOf(line, num, listed ? cost / listed : 1, session);
      this.lines.set(line, { num, otherPrice, dearer: Math.max(0, minus(money, value)), offered });
      returned.num = minus(returned.num, num);
      returned.value -= value;
      returned.offered -= offered;
    }
  }

  /** What comes back of each style. */
  private takenBack(lines: SaleFormLine[], session: Session) {
    const back = new Map<number, Returned>();
    const used = new Map<number, number>();
    const brought = lines.map((line) =>
      takeLatest(broughtFrom(line, this.main, session), -Number(line.num), used),
    );
    // A customer's sales are gone through once, however much he brings.
    const worths = worthsOf(brought.flat(), amount(this.main.id));
    for (const [index, line] of lines.entries()) {
      const [style, count] = [Number(line.tenantSpuId), -Number(line.num)];
      const origins = brought[index];
      const value = times(count, Number(line.realPrice));
      const worth = sum(worths.splice(0, origins.length)) / count;
      const paid = Math.max(value, times(count, roundReturn(worth, count, session)));
      const known = back.get(style) ?? { num: 0, value: 0, offered: 0, listed: 0, cost: 0 };
      back.set(style, {
        num: plus(known.num, count),
        value: plus(known.value, value),
        offered: plus(known.offered, offeredOn(origins, session)),
        listed: plus(known.listed, times(count, amount(line.price))),
        cost: plus(known.cost, paid),
      });
    }
    return back;
  }

  /** What of some lines is bought, and the rest of them together. */
  split(lines: SaleFormLine[]) {
    const parts = lines.flatMap((line) => this.lines.get(line) ?? []);
    const bought = lines.flatMap((line) => {
      const part = this.lines.get(line);
      if (!part) return line;
      const num = minus(Number(line.num), part.num);
      return num > 0 ? { ...line, num, realPrice: part.otherPrice } : [];
    });
    const dearer = plus(0, ...parts.map((part) => part.dearer));
    return { bought, dearer, offered: plus(0, ...parts.map((part) => part.offered)) };
  }

  /** An offer has taken so much off them: no other one does it again. */
  takeOff(lines: SaleFormLine[], money: number) {
    let rest = money;
    for (const part of lines.flatMap((line) => this.lines.get(line) ?? [])) {
      const own = Math.min(rest, part.dearer);
      part.dearer = minus(part.dearer, own);
      rest = minus(rest, own);
    }
  }
}
