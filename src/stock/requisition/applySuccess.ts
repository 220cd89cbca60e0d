import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';

const DEMANDS = 'ChainTransfersTabScreen';
const LISTS = 'GoodsIndexScreen';

/** What was done with goods that shops ask each other for. */
export const ApplySuccessType = {
  /** Another shop was asked. */
  Bill: 'bill',
  /** One requisition was answered. */
  Move: 'move',
  /** Several were answered at once. */
  SumToMove: 'sumToMove',
} as const;

export type ApplySuccessType = (typeof ApplySuccessType)[keyof typeof ApplySuccessType];

export interface ApplySuccessData {
  billNo?: string;
  totalNum?: number;
  shopName?: string;
  isEdit?: boolean;
}

interface Option {
  key: string;
  title: TextKey;
  value: string;
}

const option = (key: string, title: TextKey, value: unknown): Option => ({
  key,
  title,
  value: String(value ?? ''),
});

const ownShop = () => {
  const { shops, shopId } = stores.commonStore;
  return shops.find(({ id }) => Number(id) === shopId)?.name;
};

const PAGES: Record<
  ApplySuccessType,
  { title: TextKey; groups: (data: ApplySuccessData) => Option[][] }
> = {
  bill: {
    title: 'askForGoodsSuccess',
    groups: ({ billNo = '0', shopName, totalNum = 0 }) => [
      [option('billNo', 'billNo', billNo), option('targetShopId', 'targetShop', shopName)],
      [option('totalNum', 'demandedNumber', totalNum)],
    ],
  },
  move: {
    title: 'transferIsSent',
    groups: ({ shopName, totalNum = 0 }) => [
      [
        option('currShopName', 'transferOutShop', ownShop()),
        option('shopName', 'transferInShop', shopName),
      ],
      [option('totalNum', 'transferNumber', totalNum)],
    ],
  },
  sumToMove: {
    title: 'transferIsSent',
    groups: ({ totalNum = 0 }) => [[option('totalNum', 'transferNumber', totalNum)]],
  },
};

/** What the success page says. */
export function applySuccess(type: ApplySuccessType, data: ApplySuccessData) {
  const { title, groups } = PAGES[type];
  return { title: t(title), options: groups(data) };
}

/** Back to what the user came from, or to the lists of requisitions. */
export function leaveAfterApply(
  navigation: Pick<ScreenProps['navigation'], 'getState' | 'dispatch' | 'navigate'>,
  type: ApplySuccessType,
  isEdit = false,
) {
  const has = (name: string) => NavigationUtl.includesRouteName(name, navigation);
  const isMove = type === ApplySuccessType.Move;
  if (isMove && has('ChainTransfersDetailsScreen')) {
    // A demand may have been opened from a message, without its list.
    if (!has(DEMANDS)) NavigationUtl.goBackTo('IndexTabScreen', navigation);
    navigation.navigate(DEMANDS, { topModeIndex: 1 });
    return;
  }
  const isOfBill = (isMove || isEdit) && has('ApplyGoodsDetailsScreen');
  if (isOfBill || has(LISTS)) {
    NavigationUtl.goBackTo(isOfBill ? 'ApplyGoodsDetailsScreen' : LISTS, navigation);
    return;
  }
  NavigationUtl.goBackTo('IndexTabScreen', navigation);
  navigation.navigate(LISTS, { initTabMode: 'ApplyGoodsIndexScreen' });
}
