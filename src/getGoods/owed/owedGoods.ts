import type { PictureRecord } from '../../components/picture/getUrlFromAllByHeight';
import { plus } from '../../core/numbers/DecimalMath';
import { OwedGoodsSvc } from './OwedGoodsSvc';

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

/** Goods of a style that a supplier sent with a bill. */
export interface SentStyle extends Pick<OwedStyle, 'styleCode' | 'styleName' | 'vxDocCaptions'> {
  billNo: string;
  proDate: string;
  num: number;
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

interface OwedKeys {
  epid?: number;
  sn?: string;
  dwIds?: string;
  mpErpId?: number;
  styleId?: number;
}

export const loadOwedDetail = (keys: OwedKeys): Promise<{ data?: { rows?: OwedDetail[] } }> =>
  OwedGoodsSvc.owedDetails({ ...keys });

type Turned = ReadonlyMap<number, Partial<OwedStyle>>;

/**
 * Opens or closes the tables of a code, by style: several suppliers can have it, and each of them owes
 * something else.
 */
export async function turnOwed(
  rows: Iterable<OwedStyle>,
  { styleCode, show }: OwedStyle,
  load: (row: OwedStyle) => ReturnType<typeof loadOwedDetail>,
): Promise<Turned> {
  const same = Array.from(rows).filter((row) => row.styleCode === styleCode);
  const turned = same.map(async (row): Promise<[number, Partial<OwedStyle>]> => {
    if (show) return [row.styleId, { show: false }];
    const { data } = await load(row);
    return [row.styleId, { show: true, ...owedTable(data?.rows ?? []) }];
  });
  return new Map(await Promise.all(turned));
}

/** The same rows, with their tables as they were turned. */
export const withTurned = <Row extends { styleId?: number }>(
  rowsByKey: ReadonlyMap<string, Row>,
  turned: Turned,
) =>
  new Map(
    Array.from(rowsByKey, ([key, row]) => [key, { ...row, ...turned.get(row.styleId ?? 0) }]),
  );
