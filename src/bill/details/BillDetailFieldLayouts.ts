import { DateUtl } from '../../core/numbers/DateUtl';
import { plus, round } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import type { BillFullMain, BillFullRecord } from './BillFullRecord';

type Value = string | number | undefined;

export interface DetailField {
  title: string;
  /** Where the value lies in the record, its steps joined by "-". */
  key: string;
  func?: (bill: BillFullRecord) => Value;
  hidden?: (bill: BillFullRecord) => boolean;
}

export interface DetailSection {
  key: 'basicBillInfo' | 'dataInfo' | 'remarkInfo';
  data: DetailField[];
}

type Amount =
  'totalMoney' | 'payMoney' | 'favorMoney' | 'otherCost' | 'salesNum' | 'backNum' | 'purNum';

const HIDDEN = '***';

const field = (title: TextKey, key: string, more: Partial<DetailField> = {}): DetailField => ({
  title: t(title),
  key,
  ...more,
});

const amountOf = (main: BillFullMain, name: Amount) => main[name] || 0;
const size =
  (name: Amount) =>
  ({ main }: BillFullRecord) =>
    Math.abs(amountOf(main, name));
const isNone =
  (name: Amount) =>
  ({ main }: BillFullRecord) =>
    !main[name];

const customer = () =>
  field('customer', 'main-vxCaption-compId', {
    func: ({ main }) =>
      PermissionSvc.hasPermission(Features.customer.query) ? main.vxCaption?.compId || '' : HIDDEN,
  });

const provider = () =>
  field('provider', 'main-vxCaption-compId', {
    func: ({ main }) =>
      PermissionSvc.hasGeneralPermission(Generals.provider) ? main.vxCaption?.compId || '' : HIDDEN,
  });

const soldBy = () =>
  field('operator', 'main-vxCaption-ownerIds', {
    func: ({ main }) => main.vxCaption?.ownerIds || main.vxCaption?.ownerId,
  });

const remarkInfo = (): DetailSection => ({
  key: 'remarkInfo',
  data: [
    field('businessTime', 'main-proDate', { func: ({ main }) => DateUtl.dateText(main.proDate) }),
    field('createTime', 'main-createdDate', {
      func: ({ main }) => main.createdDate && DateUtl.dateTimeText(main.createdDate),
    }),
    field('remark', 'main-rem'),
  ],
});

const saleHead = (): DetailSection => ({
  key: 'basicBillInfo',
  data: [field('billNo', 'main-billNo'), customer(), soldBy()],
});

const returnedNum = ({ details = [] }: BillFullRecord) =>
  details.reduce((sum, { returnNum = 0 }) => plus(sum, returnNum), 0);

const sale = (): DetailSection[] => [
  saleHead(),
  {
    key: 'basicBillInfo',
    data: [
      field('returnno', 'returnedNum', { func: returnedNum, hidden: (bill) => !returnedNum(bill) }),
    ],
  },
  {
    key: 'dataInfo',
    data: [
      field('sale_sum', 'main-totalNum', { func: size('salesNum'), hidden: isNone('salesNum') }),
      field('returnno', 'main-backNum', { func: size('backNum'), hidden: isNone('backNum') }),
      field('totalMoney', 'main-totalMoney'),
      field('actualReceive', 'main-payMoney', {
        func: ({ main }) => round(amountOf(main, 'payMoney'), 2),
      }),
      field('rechargePay', 'fin-rechargePay', {
        func: ({ fin }) => round(plus(fin?.storeValueCost || 0, fin?.giftPayMoney || 0), 2),
      }),
      field('favorMoney', 'main-favorMoney', { hidden: isNone('favorMoney') }),
      field('otherCost', 'main-otherCost', { hidden: isNone('otherCost') }),
      field('giveCoupons', 'consumeGiftCoupon'),
      field('actPointsGenerated', 'main-score'),
    ],
  },
  remarkInfo(),
];

const saleReturn = (): DetailSection[] => [
  saleHead(),
  {
    key: 'dataInfo',
    data: [
      field('shouldReturn', 'main-totalMoney', { func: size('totalMoney') }),
      field('actualReturn', 'main-payMoney', { func: size('payMoney') }),
      field('favorMoney', 'main-favorMoney', {
        func: size('favorMoney'),
        hidden: isNone('favorMoney'),
      }),
      field('otherCost', 'main-otherCost', {
        func: size('otherCost'),
        hidden: isNone('otherCost'),
      }),
      field('returnno', 'main-backNum', { func: size('backNum'), hidden: isNone('backNum') }),
      field('sale_sum', 'main-totalNum', { func: size('salesNum'), hidden: isNone('salesNum') }),
      field('actPointsGenerated', 'main-score'),
    ],
  },
  remarkInfo(),
];

/** What the shop pays for goods is not for everybody. */
const priced = (show: (bill: BillFullRecord) => number) => (bill: BillFullRecord) =>
  PermissionSvc.hasGeneralPermission(Generals.purprice) ? show(bill) : HIDDEN;

function supplierBill(titles: [due: TextKey, paid: TextKey], isReturn: boolean): DetailSection[] {
  const money = (name: Amount) =>
    priced(isReturn ? size(name) : ({ main }) => amountOf(main, name));
  const [due, paid] = titles;
  return [
    {
      key: 'basicBillInfo',
      data: [
        field('billNo', 'main-billNo'),
        provider(),
        field('operator', 'main-vxCaption-ownerId'),
      ],
    },
    {
      key: 'dataInfo',
      data: [
        field(due, 'main-totalMoney', { func: money('totalMoney') }),
        field(paid, 'main-payMoney', { func: money('payMoney') }),
        field('favorMoney', 'main-favorMoney', {
          func: money('favorMoney'),
          hidden: isNone('favorMoney'),
        }),
        field('otherCost', 'main-otherCost', {
          func: money('otherCost'),
          hidden: isNone('otherCost'),
        }),
        field('inGoods', 'main-purNum', { func: size('purNum'), hidden: isNone('purNum') }),
        field('returnno', 'main-backNum', { func: size('backNum'), hidden: isNone('backNum') }),
      ],
    },
    remarkInfo(),
  ];
}

/** How the head of a saved bill is laid out; built anew each time, in the language of the moment. */
export const BillDetailFieldLayouts = {
  sale: { sale, saleReturn },
  order: {
    order: () => supplierBill(['shouldPaying', 'actualPaying'], false),
    orderReturn: () => supplierBill(['shouldReturn', 'actualReturn'], true),
  },
};

/** The text of a field, or nothing where it isn't shown. */
export function fieldText(bill: BillFullRecord, { key, func, hidden }: DetailField) {
  if (hidden?.(bill)) return undefined;
  const found = func
    ? func(bill)
    : key
        .split('-')
        .reduce<unknown>((part, name) => (part as Record<string, unknown>)?.[name], bill);
  return found === undefined || found === null ? '' : String(found);
}
