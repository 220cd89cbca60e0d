import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import type { TextKey } from '../../core/texts/i18n';
import type { BillFullLine, BillFullRecord } from '../details/BillFullRecord';

/** Where a new bill is made, and what its editor gets. */
export type BillToOpen = [route: string, params: object];

/** On which goods of a saved bill go back. */
export interface ReturningBill {
  title: TextKey;
  /** What is said of a line's number, where not all of it has to be there still. */
  pieces?: TextKey;
  /** By line, how many pieces. */
  make: (nums: ReadonlyMap<number, number>) => BillToOpen | Promise<BillToOpen>;
}

/** Of several pieces somebody says first which ones go back. */
export async function askWhichPieces(
  bill: BillFullRecord,
  held: BillFullLine[],
  returning: ReturningBill,
  navigation: NavigationProp<ParamListBase>,
) {
  const [{ id, num, returnNum = 0 }] = held;
  if (held.length === 1 && num - returnNum === 1) {
    navigation.navigate(...(await returning.make(new Map([[id, 1]]))));
    return;
  }
  const billItem = { ...bill, details: held };
  navigation.navigate('SalesBillRefundSomeScreen', { billItem, returning });
}
