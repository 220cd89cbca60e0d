import { StackActions } from '@react-navigation/native';
import { isBillNo } from '../bill/history/isBillNo';
import type { ScanTask } from '../components/scan/ScanAdaptor';
import { navigationRef } from '../navigation/navigationRef';

/** Opens a page where the scanner is. Whoever has left it meanwhile keeps the page that he is on. */
export const inPlaceOf = (scan: ScanTask) => (name: string, params: object) => {
  const isInFront = navigationRef.getCurrentRouteParams().adaptor === scan;
  if (isInFront) navigationRef.dispatch(StackActions.replace(name, params));
};

/** Opens a bill. The page of another one gives way: it would go on showing that. */
function openPage(name: string, params: object) {
  const isInFront = navigationRef.getCurrentRouteName() === name;
  if (isInFront) navigationRef.dispatch(StackActions.replace(name, params));
  else navigationRef.navigate(name, params);
}

/** Opens the bill of a scanned receipt, and tells whether the code was that of one. */
export async function openScannedBill(code: string, open = openPage) {
  if (!isBillNo(code.trim())) return false;
  const { billPageOf } = await import('../bill/history/billPageOf');
  const page = await billPageOf(code);
  if (page) open(page.name, page.params);
  return Boolean(page);
}
