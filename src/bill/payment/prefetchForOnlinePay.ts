import { LocationReader } from '../../platform/location';

/** The payment channel asks where the shop is; finding it out takes a while. */
export function prefetchForOnlinePay() {
  LocationReader.prefetch();
}
