import { insert } from '../core/records/record';
import { SCANNER } from '../devices/scanners';
import type { Unit } from './seedUnit';

/** One at the till of each shop, with somebody who works with it, and one that is free. */
const SCANNERS = [
  { code: 'QS20001', name: '收银台扫码枪', shop: 0, userId: '102', mobile: '13800000002' },
  { code: 'QS20002', name: '收银台扫码枪', shop: 1, userId: '104', mobile: '13800000004' },
  { code: 'QS20003', name: '仓库扫码枪' },
];

export function makeScanners({ session, shops }: Unit) {
  for (const { code, name, shop, ...holder } of SCANNERS) {
    const place = shop === undefined ? undefined : shops[shop];
    const occupation = place && { ...holder, shopId: String(place.id), shopName: place.name };
    const params = occupation ? JSON.stringify(occupation) : '';
    insert(SCANNER, { code, name, params, deviceType: 2 }, session);
  }
}
