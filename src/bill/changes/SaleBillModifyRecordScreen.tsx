import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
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
  const [store] = useState(
    () => new SaleBillModifyRecordStore(route.params.id, route.params.model),
  );
  return (
    <DuoContentSafeAreaView>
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

const styles = StyleSheet.create({
  gap: { height: 10 },
});
