import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList } from 'react-native';
import { fieldScroll } from '../../components/list/fieldScroll';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type LabelGoods, SkuTagPrintStore } from './SkuTagPrintStore';
import { TagPrintItemView } from './TagPrintItemView';
import { TotalBottomView } from './TotalBottomView';

const Gap = () => <SeparatorLine height={5} transparent />;

/** Prints labels for the goods of some bills or styles. */
export const SkuTagPrintScreen = observer(function SkuTagPrintScreen({
  route,
}: ScreenProps<LabelGoods>) {
  const [store] = useState(() => new SkuTagPrintStore(route.params));
  const { emptiness } = useReading(() => store.load());

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('codePrint')} />
      <DuoContentSafeAreaView>
        <FlatList
          renderScrollComponent={fieldScroll}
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
    </Page>
  );
});
