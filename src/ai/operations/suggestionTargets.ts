/*
 * Tells for each kind of suggestion what its message says, what its button says and where the
 * button leads. Most entries are put together from small builders: `crowd` makes a whole target
 * for a group of customers, while `says` and `opens` each make one half and are spread into one
 * object. The business report is the exception, as it passes a changed copy of its message to
 * `openMessage` and navigates nowhere itself.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import { CustomerType, crowdItem } from '../../customer/operations/crowdKinds';
import type { Message } from '../../message/messageApi';
import { openMessage } from '../../message/openMessage';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { SuggestionKind } from './suggestionKinds';

interface Target {
  /** In the user's language, where the server tells the number. */
  say(num: number): Pick<Message, 'title' | 'content'>;
  /** What the button says. */
  action: TextKey;
  /**
   * Gets the message too, because the business report hands it on; the other targets leave it
   * unused.
   */
  open(navigation: ScreenProps['navigation'], message: Message): unknown;
}

/**
 * `crowdItem` is asked anew whenever a message is told or opened, not once when the table is
 * built.
 */
const crowd = (type: CustomerType): Target => ({
  say(num) {
    // Without an item for the type, title and detail become empty strings, so the message can
    // still be put together.
    const { title = '', detail = '' } = crowdItem(type) ?? {};
    return { title, content: t('crowdNews', { num, detail }) };
  },
  action: 'viewCustomers',
  open: ({ navigate }) => navigate('CustomerOpeDetailScreen', { item: crowdItem(type) }),
});

/**
 * The texts are looked up inside `say`, so they follow the language at the time of the call.
 */
const says = (title: TextKey, content: TextKey) => ({
  say: (num: number) => ({ title: t(title), content: t(content, { num }) }),
});

/**
 * The parameters are fixed when the table is built and are the same for every message of the kind.
 */
const opens = (name: string, params?: object, action: TextKey = 'viewSuggestions') => ({
  action,
  open: ({ navigate }: ScreenProps['navigation']) => navigate(name, params),
});

/**
 * Two kinds share this screen; the `type` parameter tells it which one to show.
 */
const PURCHASES = 'ReplenishmentSpuOrBackSpuScreen';

/** Where something is done about what the operations assistant says. */
export const suggestionTargets: Record<SuggestionKind, Target> = {
  activeCust: crowd(CustomerType.CustomerTypeForActive),
  inactiveCust: crowd(CustomerType.CustomerTypeForInactive),
  churnCust: crowd(CustomerType.CustomerTypeForChurn),
  potentialCust: crowd(CustomerType.CustomerTypeForPotential),
  newTradeCust: crowd(CustomerType.CustomerTypeForNewTrade),
  couponExpiringCust: crowd(CustomerType.CustomerTypeForCouponExpiring),
  recentBirthdayCust: crowd(CustomerType.CustomerTypeForBirthday),
  todo: { ...says('todo', 'todoNews'), ...opens('TodoListScreen', undefined, 'toComplete') },
  businessReport: {
    ...says('businessReports', 'reportNews'),
    action: 'viewReport',
    // It is the report of the day, which has a message of its own in the evening.
    open: (_navigation, message) => openMessage({ ...message, tagOne: 'salesDaily' }),
  },
  backSpu: { ...says('returnSuggestions', 'returnNews'), ...opens(PURCHASES, { type: 'backSpu' }) },
  replenishmentSpu: {
    ...says('replenishSuggestions', 'replenishNews'),
    ...opens(PURCHASES, { type: 'replenishmentSpu' }),
  },
  moveSpu: { ...says('moveSuggestions', 'moveNews'), ...opens('MoveGoodsSuggestScreen') },
  marketSpu: {
    ...says('unsalableOffers', 'offerNews'),
    ...opens('OAMarketGoodsScreen', undefined, 'createActivity'),
  },
};
