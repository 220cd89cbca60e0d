import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CardListPage } from '../cardLists/CardListPage';
import { CardListStore } from '../cardLists/CardListStore';
import { HeldCardRow } from './HeldCardRow';
import { openHeldCard } from './openHeldCard';
import { timesCardApi } from './timesCardApi';

const TABS = [
  [1, 'usableTimesCards'],
  [0, 'otherTimesCards'],
] as const;

const CHANGES = [EventTypes.COUPONS_TIMECARDS_REFRESH, EventTypes.SYNC_SALE];

/** Who holds cards for a number of uses. */
export const HoldTimesCardCustScreen = observer(function HoldTimesCardCustScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new CardListStore(timesCardApi.holders, {}, 1));
  return (
    <CardListPage
      store={store}
      title={t('cardHolders')}
      tabs={TABS}
      searchHint={t('searchHolders')}
      follows={CHANGES}
      renderItem={({ item }) => (
        <HeldCardRow card={item} showsHolder onPress={() => openHeldCard(navigation, item)} />
      )}
    />
  );
});
