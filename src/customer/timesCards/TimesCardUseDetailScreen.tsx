import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CardListPage } from '../cardLists/CardListPage';
import { CardListStore } from '../cardLists/CardListStore';
import { CardRow } from '../cardLists/CardRow';
import { timesCardApi } from './timesCardApi';

const CHANGES = [EventTypes.SYNC_SALE, EventTypes.COUPONS_TIMECARDS_REFRESH];

/** The uses that were booked, of one card or of all; each is a sale, which can be cancelled. */
export const TimesCardUseDetailScreen = observer(function TimesCardUseDetailScreen({
  navigation,
  route,
}: ScreenProps<{ id?: number } | undefined>) {
  const [store] = useState(() => new CardListStore(timesCardApi.uses, { id: route.params?.id }));
  return (
    <CardListPage
      store={store}
      title={t('cardUses')}
      searchHint={t('searchHolders')}
      follows={CHANGES}
      renderItem={({ item: { id, title, useTimes, createdDate, billNo, vxCaption = {} } }) => (
        <CardRow
          title={seenCustomer(vxCaption.compId)}
          lines={[
            title,
            `${billNo}  ${vxCaption.ownerId ?? ''}`,
            DateUtl.dateTimeText(createdDate),
          ]}
          figure={t('usesOf', { num: useTimes })}
          onPress={() => navigation.navigate('SaleBillDetailsV2Screen', { billId: id })}
        />
      )}
    />
  );
});
