import type { ParameterCode } from '../../core/parameters/parameters';
import type { TextKey } from '../../core/texts/i18n';

type Value = (code: ParameterCode) => string;

interface ShareParam {
  code: ParameterCode;
  title: TextKey;
  /** The value that means shared, and the one that means apart. */
  enableSharedValue: string;
  apartValue: string;
  /** Where more than that value decides. */
  getIsShared?: (value: Value) => boolean;
}

const CUSTOMERS: ShareParam = {
  code: 'client_search_diffby_shop',
  title: 'shareCustomers',
  enableSharedValue: '0',
  apartValue: '1',
};

/** What the shops of a unit have in common, or each for itself. */
export const SHARE_PARAMS_MAP: { title: TextKey; items: ShareParam[] }[] = [
  {
    title: 'partySettings',
    items: [
      CUSTOMERS,
      {
        code: 'supp_search_diffby_shop',
        title: 'shareSuppliers',
        enableSharedValue: '2',
        apartValue: '1',
        // Unless something else is said, suppliers are as the customers are.
        getIsShared(value) {
          const own = value('supp_search_diffby_shop');
          return own === '2' || ((!own || own === '0') && isShared(CUSTOMERS, value));
        },
      },
    ],
  },
  {
    title: 'billSettings',
    items: [
      {
        code: 'sales_verify_overshop',
        title: 'shareWriteOff',
        enableSharedValue: '1',
        apartValue: '0',
      },
    ],
  },
];

export const isShared = (item: ShareParam, value: Value): boolean =>
  item.getIsShared?.(value) ?? value(item.code) === item.enableSharedValue;
