import type { TextKey } from '../../core/i18n';
import { CustomerType, crowdItem } from '../../customer/operations/crowdKinds';
import type { Message } from '../../message/messageApi';
import type { MessageSubType } from '../../message/messageKinds';
import { openMessage } from '../../message/openMessage';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Target {
  /** What the button says. */
  action: TextKey;
  open(navigation: ScreenProps['navigation'], message: Message): unknown;
}

const crowd = (type: CustomerType): Target => ({
  action: 'viewCustomers',
  open: ({ navigate }) => navigate('CustomerOpeDetailScreen', { item: crowdItem(type) }),
});

const screen = (name: string, params?: object): Target => ({
  action: 'viewSuggestions',
  open: ({ navigate }) => navigate(name, params),
});

const PURCHASES = 'ReplenishmentSpuOrBackSpuScreen';

/** Where something is done about what the operations assistant says. */
export const suggestionTargets: Record<MessageSubType, Target> = {
  activeCust: crowd(CustomerType.CustomerTypeForActive),
  inactiveCust: crowd(CustomerType.CustomerTypeForInactive),
  churnCust: crowd(CustomerType.CustomerTypeForChurn),
  potentialCust: crowd(CustomerType.CustomerTypeForPotential),
  newTradeCust: crowd(CustomerType.CustomerTypeForNewTrade),
  couponExpiringCust: crowd(CustomerType.CustomerTypeForCouponExpiring),
  recentBirthdayCust: crowd(CustomerType.CustomerTypeForBirthday),
  todo: { ...screen('TodoListScreen'), action: 'toComplete' },
  businessReport: {
    action: 'viewReport',
    // It is the report of the day, which has a message of its own in the evening.
    open: (_navigation, message) => openMessage({ ...message, tagOne: 'salesDaily' }),
  },
  backSpu: screen(PURCHASES, { type: 'backSpu' }),
  replenishmentSpu: screen(PURCHASES, { type: 'replenishmentSpu' }),
  moveSpu: screen('MoveGoodsSuggestScreen'),
  marketSpu: { ...screen('OAMarketGoodsScreen'), action: 'createActivity' },
};
