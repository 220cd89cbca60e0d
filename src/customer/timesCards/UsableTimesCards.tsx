import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FirstNotes } from '../../components/form/FirstNotes';
import { NoteLink } from '../../components/form/NoteLink';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { CardListStore } from '../cardLists/CardListStore';
import { timesCardApi } from './timesCardApi';

const CHANGES = [EventTypes.COUPONS_TIMECARDS_REFRESH, EventTypes.SYNC_SALE];

/** The visit passes with which a customer has paid already, and the way to use them. */
export const UsableTimesCards = observer(function UsableTimesCards({ custId }: { custId: number }) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const [store] = useState(() => new CardListStore(timesCardApi.ofCustomer, { compId: custId }, 1));

  useEffect(() => {
    const read = () => {
      store.reload().catch(() => undefined);
    };
    read();
    return EventBus.on(CHANGES, read);
  }, [store]);

  return (
    <FirstNotes>
      {store.dataSource.map((cardItem) => (
        <NoteLink
          key={cardItem.id}
          text={t('usableTimesCard', { title: cardItem.title, num: cardItem.remainTimes })}
          onPress={() => navigation.navigate('UseTimesCardScreen', { cardItem })}
        />
      ))}
    </FirstNotes>
  );
});
