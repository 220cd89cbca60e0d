import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CardListPage } from '../cardLists/CardListPage';
import { CardListStore } from '../cardLists/CardListStore';
import { CardRow } from '../cardLists/CardRow';
import { jumpToConsumer } from '../jumpHelper';
import { PersonPicture } from '../PersonPicture';
import { paidRankApi } from './paidRankApi';

const PICTURE_SIZE = 50;
const CHANGES = [EventTypes.SYNC_SVIP_RANK_LIST];

/** Who has a paid rank now, and until when. */
export const SVIPCustListScreen = observer(function SVIPCustListScreen({
  route,
}: ScreenProps<{ svipRankId?: number } | undefined>) {
  const [store] = useState(
    () => new CardListStore(paidRankApi.members, { svipId: route.params?.svipRankId }),
  );
  return (
    <CardListPage
      store={store}
      title={t('rankMembers')}
      searchHint={t('customer')}
      follows={CHANGES}
      renderItem={({ item: { compId, compName, mobile, avatar, svipName, svipTo } }) => (
        <CardRow
          picture={
            <PersonPicture
              name={compName}
              uri={getUrlFromAllByHeight.docURLWithWH(avatar, PICTURE_SIZE, PICTURE_SIZE)}
              size={PICTURE_SIZE}
            />
          }
          title={compName}
          lines={[mobile, t('rankUntil', { date: svipTo })]}
          tag={{ text: svipName, status: 'orange' }}
          onPress={() => jumpToConsumer(compId)}
        />
      )}
    />
  );
});
