import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { fieldScroll } from '../../components/list/fieldScroll';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type LabelGoods, SkuTagPrintStore } from './SkuTagPrintStore';
import { TagPrintItemView } from './TagPrintItemView';
import { TotalBottomView } from './TotalBottomView';

const Gap = () => <SeparatorLine height={5} transparent />;

/** Prints labels for the goods of some bills or styles. */
export const SkuTagPrintScreen = observer(function SkuTagPrintScreen({
  route,
}: ScreenProps<LabelGoods>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SkuTagPrintStore(route.params));
  const { emptiness } = useReading(() => store.load());

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('codePrint')} />
      <DuoContentSafeAreaView style={styles.page}>
        <FlatList
          renderScrollComponent={fieldScroll}
          style={styles.page}
          data={store.dataSource}
          keyExtractor={({ key }) => key}
          keyboardShouldPersistTaps="handled"
          ItemSeparatorComponent={Gap}
          ListEmptyComponent={emptiness}
          renderItem={({ item }) => <TagPrintItemView row={item} chosen={store.chosen} />}
        />
        <TotalBottomView
          chosen={store.chosen}
          isAllSelected={store.isAllSelected}
          onToggleAll={() => store.toggleSelectAll()}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
