import { DateUtl } from '../../core/numbers/DateUtl';
import { Generals } from '../../core/rights/Generals';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import { inUnits } from '../../core/texts/unitText';
import { BillType } from '../BillType';
import type { BillFullPayWay } from '../details/BillFullRecord';
import { payWayName } from '../payWayName';
import { receivedMoney } from '../receivedMoney';
import { returnTags } from '../returnTags';
import type { AmountItem, BillHistoryRow, FooterTag } from './BillHistoryRow';
import type { BillRow } from './BillRow';
import { payTag } from './scanPayStates';

/** Into which accounts a bill was paid. */
export const accountsOf = (payways: BillFullPayWay[] = []) =>
  listed([...new Set(payways.map(payWayName).filter(Boolean))]);

const PAID = 1;

const DELIVERED: FooterTag = { content: 'hasDelivery', tone: 'info', status: 'outline' };
const PRINTED: FooterTag = { content: 'print_complete', tone: 'default', status: 'outline' };

const quantity = (num: number) => inUnits(num, stores.goodPropsStore.defUnit);

/** How a bill was paid. Who counts the drawer has to see that not all of it came now. */
const waysOf = ({ payways, prepaid }: BillRow) => [
  accountsOf(payways),
  prepaid ? t('orderDeposit') : '',
];

function saleAmounts(main: BillRow): AmountItem[][] {
  const { totalMoney, totalNum, billGroupon, verified, vouchersBack, letOff, settledLater } = main;
  const grouponPaid = main.grouponPaid ?? billGroupon?.deductionMoney;
  const ways = [
    ...waysOf(main),
    main.timesCardDeductionMoney ? t('timesCardDeduction') : '',
    grouponPaid ? t('voucherDeduction') : '',
    settledLater ? `${t('settledLater')} ${moneyText(settledLater)}` : '',
  ];
  const voucher = billGroupon && {
    title: t('voucherDeduction'),
    num: moneyText(billGroupon.deductionMoney ?? 0),
    subContent: t('voucherCount', { count: billGroupon.consumeCount ?? 0 }),
  };
  return [
    [
      { title: t('dueShort'), num: moneyText(totalMoney) },
      {
        title: t('receivedShort'),
        num: moneyText(receivedMoney({ ...main, grouponPaid })),
        subContent: listed(ways.filter(Boolean)),
      },
    ],
    [
      { title: t('num'), num: quantity(totalNum) },
      // The sum of the list has them in the bills that left them open.
      ...(verified ? [{ title: t('includedEarlierBills'), num: moneyText(-verified) }] : []),
      ...(voucher ? [voucher] : []),
      ...(vouchersBack ? [{ title: t('voucherDeduction'), num: moneyText(-vouchersBack) }] : []),
      ...(letOff ? [{ title: t('collectionDiscount'), num: moneyText(-letOff) }] : []),
    ],
  ];
}

function purchaseAmounts(main: BillRow): AmountItem[][] {
  const { totalMoney, totalNum } = main;
  const maySee = stores.commonStore.hasGeneralPermission(Generals.purprice);
  const money = (amount?: number) => (maySee ? moneyText(amount ?? 0) : HIDDEN);
  return [
    [
      { title: t('duePayShort'), num: money(totalMoney) },
      {
        title: t('paidShort'),
        num: money(receivedMoney(main)),
        subContent: listed(waysOf(main).filter(Boolean)),
      },
    ],
    [{ title: t('num'), num: quantity(totalNum) }],
  ];
}

/** Money was to come by a scan, and isn't there. */
const isUnpaid = ({ onlinePayType, onlinePayFlag }: BillRow) =>
  Boolean(onlinePayType) && Number(onlinePayFlag) !== PAID;

/** The row of a bill's head as lists get it from the server. */
export function dealOriginalBillToShow(
  billType: typeof BillType.SALE | typeof BillType.PURCHASE,
  main: BillRow,
  searchToken = '',
): BillHistoryRow {
  const { vxCaption = {}, billGroupon, matchedTokens } = main;
  const isSale = billType === BillType.SALE;
  const { commonStore } = stores;
  const seesSuppliers = commonStore.hasGeneralPermission(Generals.provider);
  const day = DateUtl.dateStr(main.proDate);
  const supplier = seesSuppliers ? vxCaption.compId || t('withoutProvider') : HIDDEN;
  return {
    key: String(main.id),
    ver: main.ver,
    createdBy: main.createdBy,
    isSold: main.isSold,
    billNo: main.billNo,
    compId: main.compId,
    title: isSale ? seenCustomer(vxCaption.compId) || t('withoutCustomer') : supplier,
    subTitle: day,
    time: DateUtl.dateStr(main.createdDate) === day ? DateUtl.ruleTimeStr(main.createdDate) : '',
    shop: commonStore.enableCheckMultiShopBill ? (vxCaption.shopId ?? '') : '',
    isCurrShopDocuments: Number(main.shopId) === commonStore.shopId,
    showData: isSale ? saleAmounts(main) : purchaseAmounts(main),
    footerTitle: vxCaption.ownerIds || vxCaption.ownerId || '',
    footerTags: [
      ...returnTags(billType, main),
      ...(isUnpaid(main) ? [payTag(main.onlinePayFlag)] : []),
      ...(main.hasDelivery ? [DELIVERED] : []),
      ...(main.printFlag ? [PRINTED] : []),
    ],
    invalid: Number(main.flag) === -1,
    hasDelivery: Boolean(main.hasDelivery),
    vipTitle: vxCaption.rank,
    svipIdVx: main.svip?.name,
    containOnlinePay: Boolean(main.onlinePayType),
    onlinePayFlag: main.onlinePayFlag,
    onlinePayMoney: main.onlinePayMoney,
    onlinePayType: main.onlinePayType,
    billGroupon,
    usedCoupon: Boolean(main.usedCoupon),
    hasGrantCoupon: Boolean(main.hasGrantCoupon),
    hasBillGroupon: Boolean(billGroupon),
    hasBilledCash: Boolean(main.hasBilledCash),
    payways: main.payways,
    balance: main.balance,
    prepaid: main.prepaid,
    offDebtMoney: main.offDebtMoney,
    verified: main.verified,
    logisNo: main.logisNo,
    matchedTokens: matchedTokens?.length ? matchedTokens : [searchToken].filter(Boolean),
  };
}
