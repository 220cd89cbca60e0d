import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { OnlinePayFlowStore } from './OnlinePayFlowStore';
import { OnlinePayItemView } from './OnlinePayItemView';

const USUAL_MINUTES = 10;

/** What customers have just paid by scan. */
export function OnlinePayFlowScreen({
  route,
}: ScreenProps<{ payFlowQryPreMinutes?: number } | undefined>) {
  const minutes = Number(route.params?.payFlowQryPreMinutes) || USUAL_MINUTES;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new OnlinePayFlowStore(minutes));
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('scanPayments')} />
      <DuoContentSafeAreaView style={styles.page}>
        <Text style={styles.note}>{t('lastMinutes', { minutes })}</Text>
        <PagedList
          store={store}
          keyExtractor={({ key }) => key}
          renderItem={({ item }) => <OnlinePayItemView item={item} />}
        />
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: theme.colors.qk_primaryBackgroundColor },
    note: { ...texts(theme).note, padding: 12, textAlign: 'center' },
  });
}
