import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { BillFullLine } from '../details/BillFullRecord';
import {
  BillCopyAsOptions,
  type CopyAsOption,
  copyAsOptAddPermissionMap,
} from './BillCopyAsOptions';
import { copiedLines } from './copiedLines';

/** Those that the user may make, and that would have a line. */
export const copyAsTargets = (options: readonly CopyAsOption[], lines?: readonly BillFullLine[]) =>
  options.filter((option) => {
    if (!copiedLines(option, lines).length) return false;
    const isTransfer = option === BillCopyAsOptions.TRANSFERS_BILL;
    if (isTransfer && !stores.shopManageStore.hasMultipleShop) return false;
    return PermissionSvc.hasPermission(copyAsOptAddPermissionMap[option]);
  });
