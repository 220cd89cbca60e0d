import { BillRecordType } from '../../bill/BillRecordType';

const ALL_SOURCES = '1,2,12,13,5,15,9,17';
const PREPAID = String(BillRecordType.PrePayBill);

/** The sources of bills that can be shipped: prepaid ones have no goods. */
export function withoutSrcType5(srcTypes?: string | number) {
  const given = String(srcTypes ?? '');
  const asked = given === '' || given === '-1' ? ALL_SOURCES : given;
  return asked
    .split(',')
    .map((type) => type.trim())
    .filter((type) => type && type !== PREPAID)
    .join();
}
