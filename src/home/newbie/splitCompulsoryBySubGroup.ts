/*
 * Sorts the compulsory tasks into fixed groups with headings, which the task page draws one below
 * the other.
 */
import type { NewbieTask } from '../../components/guide/newbie/NewbieTaskManager';
import type { NewbieTaskCode } from '../../components/guide/newbie/newbieTaskSteps';
import type { TextKey } from '../../core/texts/i18n';

interface SubGroup {
  title: TextKey;
  codes: NewbieTaskCode[];
}

/**
 * The order of the groups and of the codes in them is the order on the page. A code belongs in one
 * group only, or its task would be drawn twice.
 */
const COMPULSORY_SUB_GROUPS: SubGroup[] = [
  {
    title: 'newbieCompulsorySubStockInOut',
    codes: ['createPurBill', 'usePurScan', 'useImageScan', 'createPurBackBill'],
  },
  {
    title: 'newbieCompulsorySubHardwarePrint',
    codes: ['connectCloudScanner', 'usePrintLabel'],
  },
  {
    title: 'newbieCompulsorySubCashier',
    codes: ['createSalesBill', 'createSalesBackBill', 'createSpu'],
  },
  {
    title: 'newbieCompulsorySubCustomerEmployee',
    codes: ['createCustomer', 'createMemberRegisterPlan', 'createRechargeBill', 'authEmployee'],
  },
];

/** The tasks under their headings, in the headings' own order; what has none comes last. */
export function splitCompulsoryBySubGroup(items: NewbieTask[]) {
  const known = COMPULSORY_SUB_GROUPS.flatMap(({ codes }) => codes);
  // Goes through the codes, not the items, so the order of the input doesn't matter. A code
  // without a task gives an empty array, which flatMap drops. From createSpu and createPurBill
  // come createPurBill under stock and createSpu under cashier.
  const groups = COMPULSORY_SUB_GROUPS.map(({ title, codes }) => ({
    title,
    items: codes.flatMap((code) => items.find((item) => item.code === code) ?? []),
  }));
  // A task whose code stands in no group still appears, in the order it came.
  const others = items.filter(({ code }) => !known.includes(code));
  const all = [...groups, { title: 'newbieCompulsorySubOther' as TextKey, items: others }];
  // A heading without tasks is left out, the last one too.
  return all.filter((group) => group.items.length);
}
