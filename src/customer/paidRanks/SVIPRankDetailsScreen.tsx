import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { isOnSale } from './paidRankApi';
import { SVIPRankDetailsStore } from './SVIPRankDetailsStore';
import { rankRows } from './SVIPRankItemView';

/** One rank with all that it brings. */
export const SVIPRankDetailsScreen = observer(function SVIPRankDetailsScreen({
  route,
}: ScreenProps<{ svipRankId: number }>) {
  const [store] = useState(() => new SVIPRankDetailsStore(route.params.svipRankId));
  const { emptiness } = useReading(() => store.loadDetails());
  const { svipRank } = store;
  const state = svipRank && isOnSale(svipRank) ? 'rankOnSale' : 'rankStopped';
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('paidRank')} />
      {svipRank ? (
        <DuoContentSafeAreaView>
          <ScrollView>
            <SeparatorLine height={10} transparent />
            {[
              [t('name'), svipRank.name],
              [t('timesCardState'), t(state)],
              ...rankRows(svipRank),
              ...(svipRank.rem ? [[t('remark'), svipRank.rem]] : []),
            ].map(([title, value]) => (
              <FormEditorCell
                key={title + value}
                title={title}
                value={value}
                readOnly
                showSeparator
              />
            ))}
          </ScrollView>
        </DuoContentSafeAreaView>
      ) : (
        emptiness
      )}
    </Page>
  );
});
