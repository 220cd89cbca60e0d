import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { usageName } from '../../core/usage/usageName';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsFiguresRow } from '../GoodsFiguresRow';
import { SortBar } from '../goods/SortBar';
import { tagNames } from './LabelMode';
import type { TaggedGoods } from './SmartTagSvc';
import type { SmartTagStore } from './smartTagStores';
import { TagActions } from './TagActions';
import { mainFigures, moreFigures } from './tagFigures';

interface Props {
  store: SmartTagStore;
  rule: string;
  navigation: ScreenProps['navigation'];
}

const { purchase, purchaseOrder, goods } = Features;

/** The goods of a tag that sell, and the way to order more of them. */
export const SmartTagView = observer(function SmartTagView({ store, rule, navigation }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // What is there already doesn't have to come again with each visit of the tab.
  const [isNew] = useState(() => !store.rowsByKey.size);
  const { tagName, mode } = store;

  function replenish() {
    track('UA_DIARY_GOODS_SMART_TAG', { step: `${usageName(tagNames[mode])}补货` });
    const { shopId: shopIds, searchToken: search } = store;
    navigation.navigate('SmartTagPurchaseScreen', { tagName, shopIds, search });
  }

  const mayOrder = [purchase.add, purchaseOrder.add].some(PermissionSvc.hasPermission);
  const actions = mayOrder
    ? [
        {
          title: t('replenish'),
          icon: 'ic_replenish' as const,
          color: colors.qk_primaryColor,
          onPress: replenish,
        },
      ]
    : [];

  const renderRow = useCallback(
    ({ item }: { item: TaggedGoods }) => <Row item={item} store={store} navigation={navigation} />,
    [store, navigation],
  );

  return (
    <View style={styles.page}>
      <TagActions
        rule={rule}
        title={t('keepSelling')}
        description={t('keepSellingNote')}
        actions={actions}
      />
      <SortBar
        items={store.sortDataSource}
        orderBy={store.orderBy}
        isDesc={store.orderByDesc}
        onSort={(key) => store.updateSort(key)}
      />
      <View style={styles.search}>
        <SearchView
          hint={t('searchByNameSku')}
          historyKey="GoodsList"
          defaultValue={store.searchToken}
          onTextChange={(text) => store.updateSearchToken(text)}
        />
      </View>
      <View style={styles.page}>
        <PagedList
          store={store}
          autoLoad={isNew}
          estimatedItemSize={180}
          keyboardShouldPersistTaps="handled"
          renderItem={renderRow}
        />
      </View>
    </View>
  );
});

interface RowProps extends Pick<Props, 'store' | 'navigation'> {
  item: TaggedGoods;
}

const Row = observer(function Row({ item, store, navigation }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { tenantSpuId } = item;

  function open() {
    if (!PermissionSvc.hasPermissionAndShowMessage(goods.query)) return;
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: tenantSpuId });
  }

  return (
    <GoodsFiguresRow
      item={item}
      figures={mainFigures(item)}
      more={moreFigures(item)}
      sortedBy={store.orderBy}
      keyword={store.searchToken}
      onPress={open}
      link={
        <Touchable
          role="link"
          hitSlop={8}
          style={styles.link}
          onPress={() => navigation.navigate('SmartTagCustomerScreen', { tenantSpuId })}
        >
          <Text style={styles.linkText}>{t('recommendCustomers')}</Text>
          <IconFont name="ic_arrow_10" size={10} color={colors.qk_primaryColor} />
        </Touchable>
      }
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1 },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    link: { flexDirection: 'row', alignItems: 'center', gap: 2 },
    linkText: { ...texts(theme).caption, color: colors.qk_primaryColor },
  });
}
