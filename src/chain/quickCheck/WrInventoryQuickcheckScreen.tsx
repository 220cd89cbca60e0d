import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import {
  type LayoutChangeEvent,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { EmptyView } from '../../components/list/EmptyView';
import { BackPress } from '../../components/popup/BackPress';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { keyboard } from '../../platform/keyboard';
import { ColorSizeInventoryGroup } from './ColorSizeInventoryGroup';
import { SpuNameAndCodeItem } from './SpuNameAndCodeItem';
import { WrInventoryQuickcheckStore } from './WrInventoryQuickcheckStore';

/** Says what the linked wholesaler has of a style, colour by size. */
export const WrInventoryQuickcheckScreen = observer(function WrInventoryQuickcheckScreen(
  _props: ScreenProps,
) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WrInventoryQuickcheckStore());
  const [height, setHeight] = useState(0);
  const measure = ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height);

  function choose(key: string) {
    keyboard.dismiss();
    withLoading(() => store.choose(key)).catch(showError);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('Upstream inventory quick check')} />
      <DuoContentSafeAreaView>
        <SearchView
          hint={t('searchByNameSku')}
          onTextChange={(text) => store.search(text).catch(showError)}
        />
        <Page onLayout={measure}>
          {store.goodDatasource ? (
            <ScrollView>
              <View style={styles.goods}>
                <Text style={styles.name}>{store.displayName}</Text>
                <Text style={styles.note}>
                  {`${store.goodShopName}    ${t('Upstream inventory')} `}
                  <Text style={styles.total}>{store.totalNum}</Text>
                </Text>
              </View>
              <ColorSizeInventoryGroup rows={store.rows} />
            </ScrollView>
          ) : (
            <EmptyView desc={t('searchUpstreamStock')} />
          )}
          {store.isChoosing ? (
            <View style={styles.options}>
              <BackPress onBack={() => store.closeOptions()} />
              <SpuNameAndCodeItem
                items={store.searchBar.itemOptions}
                maxHeight={height}
                searchEmptyText={t('noUpstreamGoods')}
                onConfirm={({ key }) => choose(key)}
              />
              <Pressable
                style={styles.rest}
                accessible={false}
                focusable={false}
                onPress={() => store.closeOptions()}
              />
            </View>
          ) : null}
        </Page>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    goods: {
      gap: 6,
      padding: 16,
      marginBottom: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: text.value,
    note: text.note,
    total: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    options: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.5)' },
    rest: { flex: 1 },
  });
}
