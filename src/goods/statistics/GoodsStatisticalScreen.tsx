/*
 * Draws the figures of one goods: its card, the tiles, the filters, the list behind the chosen
 * tile and, for profits, their sums. One store, made on the first render, holds what changes, and
 * the components observe it, so they redraw when it does. A press alters the store first and then,
 * where other rows are needed, asks it to load; the list reads its rows from that same store. The
 * numbers in the tiles come from a read of their own, which a changed filter or a full reload
 * starts.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomDataCard } from '../../statistics/reports/CustomDataCard';
import { GoodsStatisticalBarItem, GoodsStatisticalItem } from './GoodsStatisticalBarItem';
import { GoodsStatisticalGoodsCard } from './GoodsStatisticalGoodsCard';
import { GoodsStatisticalStore } from './GoodsStatisticalStore';
import { StatisticalDashboardItem } from './StatisticalDashboardItem';
import { statisticalTiles } from './statisticalTiles';
import { StatisticalType } from './statisticalTypes';

interface Params {
  goodsId: number | string;
  disabledEdit?: boolean;
}

/** All about one goods: its stock, sales, purchases, customers, transfers and profit. */
export const GoodsStatisticalScreen = observer(function GoodsStatisticalScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { goodsId, disabledEdit } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  // The function form builds one store for the life of the screen; a new one at each render would
  // lose the rows, the filters and the chosen tile.
  const [store] = useState(() => new GoodsStatisticalStore(goodsId));
  // Reading these while rendering is what subscribes the screen to them. tileSums and orderBy are
  // observed by reference, so the store must replace them whole; a change inside them would draw
  // nothing.
  const { activeType, head, tileSums, profitSum } = store;
  // May be answered from what was cached within the minute, which suits another list or order. A
  // failure is shown, as the user pressed for it.
  const show = () => store.show().catch(showError);

  useEffect(() => {
    track('UA_GOODS_STATICS', { step: '进入统计' });
    // Nobody pressed for this reload, so its failure stays quiet. It has to be reload and not
    // show, which could answer with the cached stock from before the change.
    const renew = () => store.reload().catch(() => undefined);
    // React calls what is returned here when the screen goes.
    return EventBus.on(EventTypes.REFRESH_GOODS_INV, renew);
  }, [store]);

  return (
    <DuoContentSafeAreaView>
      <GoodsStatisticalGoodsCard
        goodsId={goodsId}
        navigation={navigation}
        disabledEdit={disabledEdit}
      />
      <View style={styles.tiles} role="tablist">
        {statisticalTiles().map(({ type, title, value }) => (
          <StatisticalDashboardItem
            key={type}
            isActive={type === activeType}
            title={title}
            value={value(tileSums)}
            onPress={() => {
              // The type must change before the load, because the request, its parameters and the
              // row keys are all chosen by it.
              store.openList(type);
              show();
            }}
          />
        ))}
      </View>
      <FilterBar
        items={store.filterItems}
        navigation={navigation}
        onUpdateFilterParam={() => store.filter().catch(showError)}
      />
      <Ways store={store} />
      {head.items.length ? (
        <GoodsStatisticalBarItem
          isHead
          model={head}
          sort={store.orderBy}
          onSort={(key) => {
            // The same head turns the order round, another one starts downwards: from totalNum
            // desc, a press on totalNum gives asc, and one on buyCnt then gives desc.
            store.updateSort(key);
            show();
          }}
        />
      ) : null}
      <Page>
        <PagedList store={store} renderItem={({ item }) => <GoodsStatisticalItem model={item} />} />
      </Page>
      {profitSum?.profit === undefined ? null : (
        <CustomDataCard
          dataSource={[
            { key: 'num', name: t('num'), value: String(profitSum.totalNum) },
            { key: 'profit', name: t('sales_profit'), value: moneyText(profitSum.profit) },
          ]}
        />
      )}
    </DuoContentSafeAreaView>
  );
});

/** How a list is laid out: the sizes of the stock, the direction of transfers. */
const Ways = observer(function Ways({ store }: { store: GoodsStatisticalStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { activeType, layout, transferType } = store;
  if (activeType === StatisticalType.INV) {
    // The link names the layout that a press leads to, not the present one. No load follows, as
    // heads and rows are worked out again from the rows already held.
    return (
      <View style={styles.ways}>
        <Touchable role="button" hitSlop={10} onPress={() => layout.toggle()}>
          <Text style={styles.link}>{t(layout.sizesInHead ? 'sizesInRows' : 'sizesInHead')}</Text>
        </Touchable>
      </View>
    );
  }
  // Both directions are among the rows held, and the store picks one of them, so changing it needs
  // no request either.
  if (activeType !== StatisticalType.TRANSFERS) return null;
  return (
    <View style={styles.ways}>
      {(['out', 'in'] as const).map((type) => (
        <Touchable
          key={type}
          role="tab"
          aria-selected={type === transferType}
          hitSlop={10}
          onPress={() => store.setTransferType(type)}
        >
          <Text style={type === transferType ? styles.link : styles.way}>
            {t(type === 'out' ? 'transfersOut' : 'transfersIn')}
          </Text>
        </Touchable>
      ))}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tiles: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-around',
      marginTop: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    ways: {
      flexDirection: 'row',
      justifyContent: 'flex-end',
      gap: 24,
      paddingHorizontal: 16,
      paddingTop: 10,
    },
    way: text.note,
    link: { ...text.note, color: colors.qk_primaryColor },
  });
}
