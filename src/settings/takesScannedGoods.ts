import { hasRoute } from '../navigation/routeRegistry';

/** What concerns goods that are scanned into stock can be set where that page is. */
export const takesScannedGoods = () => hasRoute('ScanStorageScreen');
