import type { LineMark } from '../../cells/LineMarks';
import { isGiftLine } from '../../giftLine';
import type { BillFullLine } from '../BillFullRecord';

const ACT_MARKS: Record<number, LineMark> = {
  8: 'fullReductionMark',
  10: 'countLimitMark',
  15: 'buyXFreeYMark',
  16: 'nthPieceMark',
};

type MarkedLine = Pick<
  BillFullLine,
  | 'num'
  | 'typeId'
  | 'timeLimitDiscountActId'
  | 'actId'
  | 'actType'
  | 'secondKillActId'
  | 'dresBranchSpu'
>;

/** What is special about a line of a saved sale; of several things the first here. */
export function badgeOf(line: MarkedLine, num = line.num): LineMark | undefined {
  if (isGiftLine(line)) return 'giftMark';
  if (line.timeLimitDiscountActId) return 'timeLimitMark';
  if (num < 0) return 'mainReturn';
  if (line.actId) return ACT_MARKS[Number(line.actType)] ?? 'commonActMark';
  if (line.secondKillActId) return 'flashSaleMark';
  return line.dresBranchSpu?.special ? 'specialPrice' : undefined;
}
