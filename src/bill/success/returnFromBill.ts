import { closePagesAbove } from '../../duo/closePagesAbove';
import { frontNavigation } from '../../navigation/frontNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';

interface Route {
  name: string;
  params?: ListParams;
}

interface FinishedBill {
  type: string;
  subtype?: BillSubType;
  successBackScreen?: string;
}

/** The bills that a list opened with these parameters shows. */
interface ListParams {
  billType?: string;
  store?: { billType: string };
}

const listedBy = ({ store, billType }: ListParams = {}) => store?.billType ?? billType;

/**
 * The page that a finished bill returns to, among those beneath it: the one that it was begun for, the
 * order that it took goods from, or a list in which it stands now. Otherwise it leads home.
 */
export function pageToReturnTo<Page extends Route>(
  beneath: Page[],
  { type, successBackScreen }: FinishedBill,
) {
  const isOrigin = ({ name }: Route) => name === successBackScreen;
  const isOrder = ({ name }: Route) => name === 'PurchaseOrderDetailsScreen';
  const isList = (route: Route) =>
    route.name === 'BillHistoryScreen' && listedBy(route.params) === type;
  return beneath.findLast(isOrigin) ?? beneath.findLast(isOrder) ?? beneath.findLast(isList);
}

/** Leaves a bill that is done with. A purchase is looked at once more, among the others. */
export function returnFromBill(navigation: ScreenProps['navigation'], bill: FinishedBill) {
  const { routes, index } = navigation.getState();
  const page = pageToReturnTo(routes.slice(0, index), bill);
  closePagesAbove(navigation, (page ?? routes[0]).key);
  if (!page && bill.type === BillType.PURCHASE) {
    frontNavigation.navigate('BillHistoryScreen', {
      billType: BillType.PURCHASE,
      tabKey: bill.subtype,
    });
  }
}
