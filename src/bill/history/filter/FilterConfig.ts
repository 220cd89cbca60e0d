import { FilterType } from '../../../components/filter/FilterType';
import type {
  SlideFilterItem,
  SlideFilterOption,
} from '../../../components/filter/SlideFilterItem';
import { LocalEventKeys, LocalSettings } from '../../../core/parameters/LocalSettings';
import { type TextKey, t } from '../../../core/texts/i18n';
import { orderStates } from '../orderRecords/orderStates';

const options = (...entries: [key: string | number, title: TextKey][]): SlideFilterOption[] =>
  entries.map(([key, title]) => ({ key, title: t(title) }));

type Choices = Parameters<typeof options>;

const list = (key: string, title: TextKey): SlideFilterItem => ({
  key,
  title: t(title),
  filterType: FilterType.DropDownType,
});

const oneOf = (key: string, title: TextKey, ...choices: Choices): SlideFilterItem => ({
  key,
  title: t(title),
  filterType: FilterType.RadioType,
  options: options(...choices),
});

const someOf = (key: string, title: TextKey, ...choices: Choices): SlideFilterItem =>
  ({
    ...oneOf(key, title, ...choices),
    filterType: FilterType.MultiSelectType,
  }) as SlideFilterItem;

const check = (key: string, title: TextKey): SlideFilterItem => ({
  key,
  title: t(title),
  filterType: FilterType.CheckBoxType,
});

const businessDate = (): SlideFilterItem => ({
  key: 'shape',
  title: t('businessTime'),
  filterType: FilterType.DateType,
  showExt: true,
});

const createdTime = (): SlideFilterItem => ({
  key: 'createDate',
  title: t('createTime'),
  filterType: FilterType.DateType,
  precision: 'minute',
  showExt: false,
});

const goods = (): SlideFilterItem => ({
  key: 'tenantSpuId',
  title: t('goods'),
  filterType: FilterType.Spu,
});

const customer = (): SlideFilterItem => ({
  key: 'compId',
  title: t('customer'),
  filterType: FilterType.CustomerType,
});

function goodsClass(): SlideFilterItem {
  const { categoryMultipleChoice } = LocalEventKeys;
  const enableMulti = LocalSettings.getLocalSettingByKeyAsync(categoryMultipleChoice) === '1';
  return {
    key: enableMulti ? 'classIds' : 'classId',
    title: t('class'),
    filterType: FilterType.GoodsClass,
    enableMulti,
  };
}

const printState = () => oneOf('printFlag', 'print', [1, 'print_complete'], [0, 'print_none']);

const settledState = () =>
  oneOf('verifyFlag', 'writeOffState', [1, 'writtenOff'], [0, 'unWriteOff']);

const onlyInvalid = () => check('flag', 'only_show_invalid_bill');

/** All that one customer or supplier has to do with stands together. */
const invalidOf = (isOfOne: boolean) =>
  isOfOne ? check('withInvalid', 'showInvalidBillsToo') : onlyInvalid();

const transferState = (key: string) =>
  oneOf(key, 'transfersStatus', [1, 'notReceived'], [2, 'received']);

const transfer = (own: TextKey, other: TextKey) => [
  list('shopId', own),
  goods(),
  list('otherShopId', other),
  transferState('status'),
  onlyInvalid(),
];

/** How much of an order has come, in the numbers of `doneFlag`. */
const orderState = (key: string, titles: readonly TextKey[]) =>
  someOf(key, 'billState', ...titles.map((title, state): [string, TextKey] => [`${state}`, title]));

const paymentState = () =>
  oneOf(
    'onlinePayFlagIn',
    'onlinePayState',
    [0, 'inPaying'],
    [1, 'paySuccess'],
    [-1, 'onlinePayFailed'],
    [-2, 'isRefund'],
    [-3, 'refunding'],
  );

/** The choices are the fields that ask for them. */
const wallets = () =>
  someOf('wallets', 'onlinePayBill', ['hasAliOnlinePay', 'alipay'], ['hasWxOnlinePay', 'wechat']);

const paidInto = (isOfOne: boolean) => [
  list('ownerId', 'operator'),
  list('accountId', 'moneyAccount'),
  printState(),
  paymentState(),
  ...(isOfOne ? [wallets()] : []),
  invalidOf(isOfOne),
];

const chainTransfers = () => [businessDate(), transferState('inOutFlag'), onlyInvalid()];

const requisitions = () => [
  businessDate(),
  someOf('askFlags', 'demandedState', [1, 'notTransfers'], [2, 'alreadyEnd']),
  onlyInvalid(),
];

/** What the filter panel of each list offers, before rights and settings take something away. */
export const FilterConfig = {
  upstream_asks: () => [
    oneOf('askFlag', 'demandedState', [1, 'askWaits'], [2, 'askAnswered']),
    list('ownerId', 'operator'),
    list('suppId', 'upstream'),
    onlyInvalid(),
  ],
  sale: () => [
    businessDate(),
    createdTime(),
    list('shopId', 'shop'),
    customer(),
    goods(),
    list('ownerId', 'operator'),
    list('createdBy', 'billMaker'),
    list('accountId', 'moneyAccount'),
    printState(),
    settledState(),
    oneOf(
      'onlinePayFlagIn',
      'onlinePayState',
      [0, 'inPaying'],
      [1, 'onlinePaid'],
      [-1, 'onlinePayFailed'],
    ),
    someOf('onlinePay', 'onlinePayBill', ['alipay', 'alipay'], ['wechat', 'wechat']),
    onlyInvalid(),
  ],
  link: () => [
    businessDate(),
    list('shopId', 'shop'),
    list('ownerId', 'operator'),
    oneOf(
      'deliverFlags',
      'delivery_status',
      ['1,3', 'deliveryAll'],
      ['0', 'delivery_none'],
      ['2', 'delivery_some'],
    ),
    printState(),
    onlyInvalid(),
  ],
  sale_return: () => [
    businessDate(),
    list('shopId', 'shop'),
    oneOf(
      'deliverFlagIn',
      'storage_status',
      ['1,3', 'storage_complete'],
      ['0', 'storage_none'],
      ['2', 'storage_some'],
    ),
    printState(),
    settledState(),
    onlyInvalid(),
  ],
  purchase: () => [
    businessDate(),
    createdTime(),
    list('shopId', 'shop'),
    goods(),
    oneOf(
      'billKind',
      'billKindTitle',
      ['purchase', 'purchaseTitle'],
      ['return', 'purchaseReturnTitle'],
    ),
    list('ownerId', 'operator'),
    list('compId', 'provider'),
    printState(),
    onlyInvalid(),
  ],
  sale_order: () => [
    businessDate(),
    createdTime(),
    list('shopId', 'shop'),
    goods(),
    list('ownerId', 'operator'),
    orderState('doneFlagIn', orderStates.sale),
    onlyInvalid(),
  ],
  purchase_order: () => [
    businessDate(),
    createdTime(),
    list('shopId', 'shop'),
    goods(),
    list('ownerId', 'operator'),
    list('compId', 'provider'),
    orderState('doneFlag', orderStates.purchase),
    onlyInvalid(),
  ],
  recharge: (isOfOne = false) => [
    businessDate(),
    createdTime(),
    list('shopId', 'shop'),
    ...paidInto(isOfOne),
  ],
  receipt: (isOfOne = false) => [
    businessDate(),
    createdTime(),
    list('shopId', 'shop'),
    customer(),
    ...paidInto(isOfOne),
  ],
  payment: (isOfOne = false) => [
    businessDate(),
    createdTime(),
    list('shopId', 'shop'),
    list('compId', 'provider'),
    list('ownerId', 'operator'),
    list('accountId', 'moneyAccount'),
    invalidOf(isOfOne),
  ],
  sale_details: () => [
    businessDate(),
    list('shopId', 'shop'),
    customer(),
    list('ownerId', 'operator'),
    someOf(
      'bizType',
      'lineKind',
      ['isSale_1', 'sales'],
      ['isRefund_1', 'return'],
      ['orGift_1', 'gift'],
      ['isSpecial_1', 'specialPrice'],
    ),
    list('suppId', 'provider'),
    list('season', 'season'),
    goodsClass(),
    check('orderByCompId', 'sumByCustomer'),
  ],
  purchase_details: () => [
    businessDate(),
    list('shopId', 'shop'),
    list('compId', 'provider'),
    list('season', 'season'),
    list('brandId', 'byBrand'),
    list('ownerId', 'operator'),
    oneOf('bizType', 'lineKind', ['numGt_0', 'storageIn'], ['numLt_0', 'returnGoods']),
    goodsClass(),
  ],
  transfers_out: () => [
    businessDate(),
    createdTime(),
    list('deliver', 'operator'),
    ...transfer('transferOutShop', 'transferInShop'),
  ],
  transfers_in: () => [
    businessDate(),
    createdTime(),
    ...transfer('transferInShop', 'transferOutShop'),
  ],
  chain_transfers_out: chainTransfers,
  chain_transfers_in: chainTransfers,
  move_goods_apply: requisitions,
  move_goods_transfer: requisitions,
  apply_goods: () => [
    businessDate(),
    list('otherShopId', 'otherShop'),
    goods(),
    list('deliver', 'operator'),
    someOf(
      'doneFlags',
      'demandedState',
      ['1', 'requisitionOpen'],
      ['2', 'requisitionDelivered'],
      ['3', 'alreadyEnd'],
    ),
  ],
} satisfies Record<string, () => SlideFilterItem[]>;
