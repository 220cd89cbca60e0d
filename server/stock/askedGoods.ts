import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { get, type Rec, update } from '../core/records/record';
import { lineKey, type Sku } from './openGoods';

/** States of a line, and of a requisition whose lines are all settled. */
export const DONE = { open: 1, delivered: 2, ended: 3 } as const;

/** It is answered one at a time, or together with others. */
export const ALONE = 2;

export interface AskLine extends Sku {
  commitNum: number;
  deliverNum: number;
  doneFlag: number;
  rem?: string;
}

export interface AskBill extends Rec<'askBill'> {
  billDetails: AskLine[];
}

/** What a transfer brings for one line of a requisition. */
export interface AnsweredLine {
  askBillId: number;
  index: number;
  num: number;
}

/** What follows from the lines: the sums, and whether something is still to come. */
export function headOf(billDetails: AskLine[]) {
  const isOpen = billDetails.some(({ doneFlag }) => doneFlag === DONE.open);
  const isWhole = billDetails.every(({ doneFlag }) => doneFlag === DONE.delivered);
  return {
    billDetails,
    totalNum: sum(billDetails.map(({ commitNum }) => commitNum)),
    deliverNum: sum(billDetails.map(({ deliverNum }) => deliverNum)),
    doneFlag: isOpen ? DONE.open : isWhole ? DONE.delivered : DONE.ended,
  };
}

/** A transfer was taken back: the shops that had asked for its goods still want them. */
export function wantAgain({ answered = [], srcType }: Rec<'transfer'>, session: Session) {
  for (const { askBillId, index, num } of answered as AnsweredLine[]) {
    const { billDetails } = get('askBill', askBillId, session) as AskBill;
    const line = billDetails[index];
    const deliverNum = sum([line.deliverNum, -num]);
    // Unless somebody has ended it by hand meanwhile.
    const wasEnded = line.doneFlag === DONE.ended && Number(srcType) !== ALONE;
    const isOpen = deliverNum < line.commitNum && !wasEnded;
    billDetails[index] = { ...line, deliverNum, ...(isOpen && { doneFlag: DONE.open }) };
    update('askBill', askBillId, headOf(billDetails), session);
  }
}

/** A transfer brings other pieces than before: what was asked for counts what comes now. */
export function answerAnew(
  { answered = [], srcType }: Rec<'transfer'>,
  lines: readonly (Sku & { commitNum: number })[],
  session: Session,
): AnsweredLine[] {
  const left = new Map<string, number>();
  for (const line of lines) {
    left.set(lineKey(line), sum([left.get(lineKey(line)) ?? 0, amount(line.commitNum)]));
  }
  const billOf = ({ askBillId }: AnsweredLine) => get('askBill', askBillId, session) as AskBill;
  const former = answered as AnsweredLine[];
  const keys = former.map((answer) => lineKey(billOf(answer).billDetails[answer.index]));
  return former.map((answer, place) => {
    const { askBillId, index } = answer;
    const { billDetails } = billOf(answer);
    const line = billDetails[index];
    const before = sum([line.deliverNum, -answer.num]);
    const there = left.get(keys[place]) ?? 0;
    // What is more than wanted goes to the last one.
    const isLast = keys.lastIndexOf(keys[place]) === place;
    const num = isLast ? there : Math.min(there, Math.max(0, sum([line.commitNum, -before])));
    left.set(keys[place], sum([there, -num]));
    if (num === answer.num) return answer;
    const deliverNum = sum([before, num]);
    const isOver = Number(srcType) === ALONE || line.doneFlag === DONE.ended;
    const open = isOver ? DONE.ended : DONE.open;
    const doneFlag = deliverNum >= line.commitNum ? DONE.delivered : open;
    billDetails[index] = { ...line, deliverNum, doneFlag };
    update('askBill', askBillId, headOf(billDetails), session);
    return { askBillId, index, num };
  });
}
