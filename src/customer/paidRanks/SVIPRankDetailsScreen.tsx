import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { isOnSale } from './paidRankApi';
import { SVIPRankDetailsStore } from './SVIPRankDetailsStore';
import { rankRows } from './SVIPRankItemView';

/** One rank with all that it brings. */
export const SVIPRankDetailsScreen = observer(function SVIPRankDetailsScreen({
  route,
}: ScreenProps<{ svipRankId: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SVIPRankDetailsStore(route.params.svipRankId));
  const { emptiness } = useReading(() => store.loadDetails());
  const { svipRank } = store;
  const state = svipRank && isOnSale(svipRank) ? 'rankOnSale' : 'rankStopped';
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('paidRank')} />
      {svipRank ? (
        <DuoContentSafeAreaView style={styles.page}>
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
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: theme.colors.qk_primaryBackgroundColor },
  });
}
