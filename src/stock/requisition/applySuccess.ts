import type { BillInfoItem } from '../../bill/success/BillSuccessStore';
import { billInfo } from '../../bill/success/billInfo';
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

const ownShop = () => {
  const { shops, shopId } = stores.commonStore;
  return shops.find(({ id }) => Number(id) === shopId)?.name;
};

const PAGES: Record<
  ApplySuccessType,
  { title: TextKey; rows: (data: ApplySuccessData) => BillInfoItem[] }
> = {
  bill: {
    title: 'askForGoodsSuccess',
    rows: ({ billNo, shopName, totalNum }) => [
      billInfo(t('billNo'), billNo),
      billInfo(t('targetShop'), shopName),
      billInfo(t('demandedNumber'), totalNum),
    ],
  },
  move: {
    title: 'transferIsSent',
    rows: ({ shopName, totalNum }) => [
      billInfo(t('transferOutShop'), ownShop()),
      billInfo(t('transferInShop'), shopName),
      billInfo(t('transferNumber'), totalNum),
    ],
  },
  sumToMove: {
    title: 'transferIsSent',
    rows: ({ totalNum }) => [billInfo(t('transferNumber'), totalNum)],
  },
};

/** What the success page says. */
export function applySuccess(type: ApplySuccessType, data: ApplySuccessData) {
  const { title, rows } = PAGES[type];
  return { title: t(title), rows: rows(data) };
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
