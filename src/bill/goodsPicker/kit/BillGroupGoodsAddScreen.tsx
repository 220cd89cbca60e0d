import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { endEditing } from '../../../components/form/endEditing';
import { fieldScroll } from '../../../components/list/fieldScroll';
import { List } from '../../../components/list/List';
import { BillFooterBar } from '../../../components/picker/BillFooterBar';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import { unitText } from '../../../core/texts/unitText';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { useEntryPage } from '../../editorPage/useEntryPage';
import { BillGroupGoodsAddHeader } from './BillGroupGoodsAddHeader';
import { BillGroupGoodsAddSPUHeader } from './BillGroupGoodsAddSPUHeader';
import { type AddedLine, type BillEditStore, BillStoreContext } from './BillStoreContext';
import { ColorSizeAddGoodsCell } from './ColorSizeAddGoodsCell';
import type { KitGoods } from './KitGoods';

interface Params {
  editStore: BillEditStore;
  goodsItem: KitGoods;
  /** What was entered before the application ended. */
  typed?: AddedLine[];
}

/** Colours, sizes and numbers of one style. */
export const BillGroupGoodsAddScreen = observer(function BillGroupGoodsAddScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { editStore, goodsItem, typed } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => editStore.openStyle(goodsItem, typed));

  useEffect(() => {
    store.initSetup().catch(showError);
  }, [store]);

  const commit = () => store.commit();
  const close = useEntryPage({
    navigation,
    route,
    bill: editStore,
    hasEntries: () => store.details.size > 0,
    commit,
    draft: () => ({ params: { goodsItem, typed: [...store.details.values()] } }),
  });

  async function done() {
    endEditing();
    try {
      await withLoading(commit);
      close();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <BillStoreContext value={editStore}>
      <Page>
        <NavigationHeaderWithRoute navigationTitleItem={goodsItem.name} />
        <DuoContentSafeAreaView>
          <List
            renderScrollComponent={fieldScroll}
            data={store.sizes}
            keyExtractor={({ codeValue }) => String(codeValue)}
            headFreshEnable={false}
            keyboardShouldPersistTaps="handled"
            ListHeaderComponent={
              <>
                <BillGroupGoodsAddSPUHeader goodsItem={goodsItem} />
                <BillGroupGoodsAddHeader store={store} />
              </>
            }
            renderItem={({ item }) => <ColorSizeAddGoodsCell store={store} sizeItem={item} />}
          />
          <BillFooterBar onConfirm={done}>
            <Text style={styles.total}>
              {t('sum1') + t('colon')}
              <Text style={styles.figure}>{store.totalNum}</Text>
              {spaced('', unitText(store.totalNum, goodsItem.unitName))}
            </Text>
          </BillFooterBar>
        </DuoContentSafeAreaView>
      </Page>
    </BillStoreContext>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    total: { ...texts(theme).body, marginLeft: 16 },
    figure: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
