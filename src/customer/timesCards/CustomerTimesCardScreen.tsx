import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CardListPage } from '../cardLists/CardListPage';
import { CardListStore } from '../cardLists/CardListStore';
import { HeldCardRow } from './HeldCardRow';
import { openHeldCard } from './openHeldCard';
import { type CustomerTimesCard, timesCardApi } from './timesCardApi';

const TABS = [
  [1, 'usableTimesCards'],
  [0, 'otherTimesCards'],
] as const;

const CHANGES = [EventTypes.COUPONS_TIMECARDS_REFRESH, EventTypes.SYNC_SALE];

interface Params {
  compId: number;
  /** One of those that can be used is chosen. */
  onSelect?: (card: CustomerTimesCard) => void;
}

/** The cards of one customer. */
export const CustomerTimesCardScreen = observer(function CustomerTimesCardScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { compId, onSelect } = route.params;
  const [store] = useState(() => new CardListStore(timesCardApi.ofCustomer, { compId }, 1));

  function open(card: CustomerTimesCard) {
    if (!onSelect) return openHeldCard(navigation, card);
    onSelect(card);
    navigation.goBack();
  }

  const sell = () => navigation.navigate('TimesCardOpenScreen', { compId });
  return (
    <CardListPage
      store={store}
      title={t(onSelect ? 'pleaseSelTimesCard' : 'timesCard')}
      tabs={onSelect ? undefined : TABS}
      action={onSelect ? undefined : { title: t('openTimesCard'), run: sell }}
      follows={CHANGES}
      renderItem={({ item }) => <HeldCardRow card={item} onPress={() => open(item)} />}
    />
  );
});
