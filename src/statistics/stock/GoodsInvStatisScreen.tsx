import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsFiguresRow } from '../GoodsFiguresRow';
import { SortBar } from '../goods/SortBar';
import { CustomDataCard } from '../reports/CustomDataCard';
import { GoodsInvStatisStore } from './GoodsInvStatisStore';
import { openStockOf } from './openStockOf';
import type { StockRow } from './StockSvc';

interface Props {
  navigation: ScreenProps['navigation'];
}

/** What there is of the goods, what is coming and what is promised, shop by shop. */
export const GoodsInvStatisScreen = observer(function GoodsInvStatisScreen({ navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsInvStatisStore());
  const { tabItems, tabKey, orderBy } = store;
  const reload = () => store.reload().catch(showError);

  const renderRow = useCallback(
    ({ item }: { item: StockRow }) => <Row item={item} store={store} navigation={navigation} />,
    [store, navigation],
  );

  return (
    <View style={styles.page}>
      <TabsView
        items={tabItems.map((key) => ({ key, item: { title: t(key) } }))}
        activeItemIndex={tabItems.indexOf(tabKey)}
        onTabItemClick={(_index, { key }) => {
          if (key === tabKey) return;
          store.setTab(key);
          reload();
        }}
      />
      <ListFilters
        store={store}
        navigation={navigation}
        historyKey="GoodsInvStatisScreen"
        hint={t('searchByDressCodeName')}
      />
      <SortBar
        items={store.sortItems}
        orderBy={orderBy.key}
        isDesc={orderBy.type === 'desc'}
        onSort={(key) => {
          store.updateSort(key);
          reload();
        }}
      />
      <View style={styles.page}>
        <PagedList
          store={store}
          estimatedItemSize={104}
          keyboardShouldPersistTaps="handled"
          renderItem={renderRow}
        />
      </View>
      <CustomDataCard dataSource={store.sumBarData} />
    </View>
  );
});

interface RowProps extends Props {
  item: StockRow;
  store: GoodsInvStatisStore;
}

const Row = observer(function Row({ item, store, navigation }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { figures, orderBy } = store;
  const isOpen = store.isOpen(item);
  const { shopInvNums: shops = [], vxCaption = {}, tenantSpuId } = item;
  const canOpen = shops.length > 0;

  return (
    <GoodsFiguresRow
      item={item}
      keyword={store.searchToken}
      sortedBy={orderBy.key}
      spec={[vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' ')}
      figures={figures.map(({ key, title }) => ({ key, title: t(title), value: item[key] ?? '' }))}
      onPress={() => openStockOf(navigation, tenantSpuId)}
      link={
        canOpen ? (
          <Touchable
            role="button"
            aria-expanded={isOpen}
            style={styles.link}
            hitSlop={12}
            onPress={() => store.toggle(item)}
          >
            <Text style={styles.linkText}>{t('shopStock')}</Text>
            <IconFont
              name={isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
              size={10}
              color={colors.qk_primaryColor}
            />
          </Touchable>
        ) : null
      }
    >
      {canOpen && isOpen ? (
        <View style={styles.shops}>
          <View style={styles.line}>
            {[t('shop'), ...figures.map(({ title }) => t(title))].map((title) => (
              <Text key={title} style={styles.head} numberOfLines={2}>
                {title}
              </Text>
            ))}
          </View>
          {shops.map((shop) => (
            <Touchable
              key={shop.shopId}
              role="button"
              style={styles.line}
              onPress={() => openStockOf(navigation, tenantSpuId, shop.shopId)}
            >
              <Text style={styles.shop} numberOfLines={2}>
                {shop.shopName}
              </Text>
              {figures.map(({ key }) => (
                <Text key={key} style={styles.figure}>
                  {shop[key] ?? ''}
                </Text>
              ))}
            </Touchable>
          ))}
        </View>
      ) : null}
    </GoodsFiguresRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const cell = { flex: 1, textAlign: 'center' } as const;
  return StyleSheet.create({
    page: { flex: 1 },
    link: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    linkText: { ...text.caption, color: colors.qk_primaryColor },
    shops: { borderRadius: 6, backgroundColor: colors.qk_primaryBackgroundColor },
    line: { minHeight: 40, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8 },
    head: { ...text.caption, ...cell },
    shop: { ...text.note, ...cell, color: colors.qk_primaryColor },
    figure: { ...text.body, ...cell },
  });
}
