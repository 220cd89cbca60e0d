import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import type { TextKey } from '../../core/texts/i18n';
import type { BillFullRecord } from './BillFullRecord';

interface HeadField {
  title: TextKey;
  value: string | number | undefined;
}

/** What is told of a saved sale beside its goods and its money, as far as there is anything to tell. */
export function saleHeadFields({ main, details = [] }: BillFullRecord): HeadField[] {
  const { billNo, vxCaption = {}, proDate, createdDate, rem } = main;
  const seesCustomers = PermissionSvc.hasPermission(Features.customer.query);
  const returnedNum = plus(0, ...details.map(({ returnNum = 0 }) => returnNum));
  const fields: HeadField[] = [
    { title: 'billNo', value: billNo },
    { title: 'customer', value: seesCustomers ? vxCaption.compId : HIDDEN },
    { title: 'operator', value: vxCaption.ownerIds || vxCaption.ownerId },
    { title: 'returnno', value: returnedNum },
    { title: 'businessTime', value: DateUtl.dateText(proDate) },
    { title: 'createTime', value: createdDate && DateUtl.dateTimeText(createdDate) },
    { title: 'remark', value: rem },
  ];
  return fields.filter(({ value }) => value);
}
