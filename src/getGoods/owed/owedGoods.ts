import type { PictureRecord } from '../../components/picture/getUrlFromAllByHeight';
import { plus } from '../../core/DecimalMath';
import { RequestSvc } from '../../net/RequestSvc';

/** A colour and size that a supplier still has to send. */
export interface OwedDetail {
  color: string;
  size: string;
  restNum: number;
}

/** What is owed of a style, in a row for each colour and a column for each size. */
export interface OwedTable {
  colors: string[];
  sizes: string[];
  grid: number[][];
}

export interface OwedStyle extends Partial<OwedTable> {
  styleId: number;
  styleCode: string;
  styleName?: string;
  num?: number;
  restNum?: number;
  orderDate?: string;
  epid?: number;
  sn?: string;
  mpErpId?: number;
  dwIds?: string;
  /** Its table is open. */
  show?: boolean;
  vxDocCaptions?: { docId?: PictureRecord[] };
}

export function owedTable(details: readonly OwedDetail[]): OwedTable {
  const colors = [...new Set(details.map(({ color }) => color))];
  const sizes = [...new Set(details.map(({ size }) => size))];
  const owed = (color: string, size: string) =>
    details
      .filter((detail) => detail.color === color && detail.size === size)
      .reduce((sum, { restNum }) => plus(sum, restNum), 0);
  return { colors, sizes, grid: colors.map((color) => sizes.map((size) => owed(color, size))) };
}

/** The same rows, with the table of every row of a code open or closed. */
export const withOwedShown = <Row extends object>(
  datas: ReadonlyMap<string, Row>,
  styleCode: string,
  shown: Partial<OwedStyle>,
) =>
  new Map(
    Array.from(datas, ([key, row]) => [
      key,
      (row as Partial<OwedStyle>).styleCode === styleCode ? { ...row, ...shown } : row,
    ]),
  );

interface OwedKeys {
  epid?: number;
  sn?: string;
  dwIds?: string;
  mpErpId?: number;
  styleId?: number;
}

export const loadOwedDetail = (keys: OwedKeys): Promise<{ data?: { rows?: OwedDetail[] } }> =>
  RequestSvc.loadCheckGoodsForOweDetail({ ...keys });
