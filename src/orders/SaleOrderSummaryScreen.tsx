import { observer } from 'mobx-react-lite';
import { memo, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconConfigs } from '../components/icons/IconConfigs';
import { IconFont } from '../components/icons/IconFont';
import { EmptyView } from '../components/list/EmptyView';
import { List } from '../components/list/List';
import type { ListParams } from '../components/list/ListBaseStore';
import { useReading } from '../components/list/useReading';
import { showError } from '../components/popup/showError';
import { withLoading } from '../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { type TextKey, t } from '../core/texts/i18n';
import { DuoContentSafeAreaView } from '../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../navigation/ScreenProps';
import { nextSummaryItem } from './nextSummaryItem';
import { OrderGoodsPopup } from './OrderGoodsPopup';
import { type OrderedGoods, OrderSvc } from './OrderSvc';

interface SwitchItem {
  key: 'open' | 'all';
  title: string;
}

interface SummaryRow {
  cols: (string | number)[];
  goods: OrderedGoods;
}

const COLUMNS: TextKey[] = ['name', 'styleCode', 'orderGoodsNum', 'notDeliveryNumber'];

/** What the orders of a list come to by style, and what of it has still to go out. */
export const SaleOrderSummaryScreen = observer(function SaleOrderSummaryScreen({
  route,
}: ScreenProps<{ conditions?: ListParams }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { conditions = {} } = route.params ?? {};
  const modes: SwitchItem[] = [
    { key: 'open', title: t('stillToDeliver') },
    { key: 'all', title: t('allOrdered') },
  ];
  const [mode, setMode] = useState<SwitchItem>(modes[0]);
  const { answer: goods, unread } = useReading(() => OrderSvc.sumGoods(conditions));

  async function showStyle({ goods: { tenantSpuId, dresName } }: SummaryRow) {
    try {
      const skus = await withLoading(() => OrderSvc.sumGoods(conditions, tenantSpuId));
      OrderGoodsPopup.show({ dresName, skus });
    } catch (error) {
      showError(error);
    }
  }

  const rows = (goods ?? [])
    .filter(({ undeliverNum }) => mode.key === 'all' || undeliverNum > 0)
    .map((one): SummaryRow => {
      const { dresName, dresCode, orderNum, undeliverNum } = one;
      return { cols: [dresName, dresCode, orderNum, undeliverNum], goods: one };
    });
  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('orderGoodsSummary')}
        statusBarStyle="dark-content"
        navigationRightItem={
          <TitleSwitch defaultItem={mode} items={modes} onStateChanged={setMode} />
        }
      />
      <View style={styles.titles}>
        {COLUMNS.map((title) => (
          <Text key={title} style={styles.title}>
            {t(title)}
          </Text>
        ))}
        <View style={styles.arrow} />
      </View>
      <View style={styles.list}>
        {goods ? (
          <List
            data={rows}
            keyExtractor={({ goods: { tenantSpuId } }: SummaryRow) => String(tenantSpuId)}
            ListEmptyComponent={() => <EmptyView desc={t('noGoodsToDeliver')} />}
            renderItem={({ item }: { item: SummaryRow }) => (
              <SummaryCell item={item} onPress={showStyle} />
            )}
          />
        ) : (
          unread
        )}
      </View>
    </DuoContentSafeAreaView>
  );
});

interface CellProps {
  item: SummaryRow;
  onPress: (item: SummaryRow) => void;
}

const SummaryCell = memo(
  function SummaryCell({ item, onPress }: CellProps) {
    const { colors } = useTheme();
    const styles = withPropsStyles(useTheme(), getStyles);
    return (
      <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={() => onPress(item)}>
        {item.cols.map((text, index) => (
          <Text key={COLUMNS[index]} style={styles.col} numberOfLines={2}>
            {text}
          </Text>
        ))}
        <IconFont
          name="ic_arrow_10"
          size={10}
          color={colors.qk_tertiaryInfoColor}
          style={styles.arrow}
        />
      </TouchableOpacity>
    );
  },
  (before, after) => String(before.item.cols) === String(after.item.cols),
);

interface SwitchProps {
  defaultItem: SwitchItem;
  items: SwitchItem[];
  onStateChanged?: (item: SwitchItem) => void;
}

/** Shows one of several, and a press the next one. */
function TitleSwitch({ defaultItem, items, onStateChanged }: SwitchProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.switch}
      accessibilityRole="button"
      onPress={() => onStateChanged?.(nextSummaryItem(items, defaultItem))}
    >
      <Text style={styles.mode}>{defaultItem.title}</Text>
      <IconFont {...IconConfigs.change} color={colors.qk_primaryColor} />
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = {
    minHeight: 48,
    flexDirection: 'row' as const,
    alignItems: 'center' as const,
    paddingHorizontal: 12,
  };
  return StyleSheet.create({
    list: { flex: 1 },
    titles: { ...line, minHeight: 40 },
    title: { ...text.note, flex: 1, textAlign: 'center' },
    row: {
      ...line,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    col: { ...text.body, flex: 1, textAlign: 'center' },
    arrow: { width: 12 },
    switch: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 4 },
    mode: text.link,
  });
}
