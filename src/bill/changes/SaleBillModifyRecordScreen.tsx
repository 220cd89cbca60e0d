import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PurchaseBillModifyRecordCell } from './PurchaseBillModifyRecordCell';
import { type ChangedModel, SaleBillModifyRecordStore } from './SaleBillModifyRecordStore';

interface Params {
  id: number;
  model?: ChangedModel;
}

/** Who changed what of a saved bill. */
export function SaleBillModifyRecordScreen({ route }: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(
    () => new SaleBillModifyRecordStore(route.params.id, route.params.model),
  );
  return (
    <DuoContentSafeAreaView style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('changeRecord')}
        statusBarStyle="dark-content"
      />
      <PagedList
        store={store}
        renderItem={({ item }) => <PurchaseBillModifyRecordCell model={item} />}
        ItemSeparatorComponent={() => <View style={styles.gap} />}
      />
    </DuoContentSafeAreaView>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    gap: { height: 10 },
  });
}
