import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { DayHeader } from '../../components/list/DayHeader';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BindLocalSuppView } from '../../purchase/ticket/BindLocalSuppView';
import { chooseSupplier, mayNameSuppliers } from '../../purchase/ticket/TicketSupplier';
import { openBill } from '../list/openBill';
import { CheckGoodsForOweCell } from '../owed/CheckGoodsForOweCell';
import { OneKeyDownload } from '../pictures/OneKeyDownload';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import type { SupplierShop } from '../supplierPlatform';
import { GetGoodsShopDetailStore, type QueryType } from './GetGoodsShopDetailStore';
import { GotPurchaseRow } from './GotPurchaseRow';
import { RankedStyleRow, RankingHeader, StatListFooter } from './rankingCells';
import { SentStyleRow, SentStylesHead } from './SentStyleRow';
import { StatisticalHeader } from './StatisticalHeader';
import { SupplierDetailHeader } from './SupplierDetailHeader';
import { SuppStatBillCell } from './SuppStatBillCell';

type Tab = { key: QueryType; title: TextKey };

const TICKET: Tab = { key: 'ticket', title: 'ticket' };
const PICTURES: Tab = { key: 'onceDownloadImage', title: 'oneKeyDownloadImage' };
const STATISTIC: Tab = { key: 'statistical', title: 'statistic' };

/** The same page under its former name has less. */
const VERSIONS: Record<string, { tabs: Tab[]; hasRoundLogo: boolean }> = {
  GetGoodsShopDetailScreen: { tabs: [TICKET, STATISTIC], hasRoundLogo: false },
  GetGoodsShopDetailScreenV3: { tabs: [TICKET, PICTURES, STATISTIC], hasRoundLogo: true },
};

interface PartProps {
  store: GetGoodsShopDetailStore;
  navigation: ScreenProps['navigation'];
}

interface Params {
  item: SupplierShop;
  /** What is shown first, or alone where it is no tab. */
  queryType?: QueryType;
}

/** The shop of a wholesaler: what he sold, what of it sells, his pictures, and what he still owes. */
export const GetGoodsShopDetailScreen = observer(function GetGoodsShopDetailScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const platform = useSupplierPlatform();
  const { item, queryType: first = 'ticket' } = route.params;
  const [store] = useState(() => new GetGoodsShopDetailStore(platform, item));
  const { tabs, hasRoundLogo } = VERSIONS[route.name] ?? VERSIONS.GetGoodsShopDetailScreenV3;
  const { queryType, basicItem, suppId, suppName } = store;
  const isTab = tabs.some(({ key }) => key === queryType);
  const show = (next: QueryType) => store.show(next).catch(showError);

  useEffect(() => {
    store.show(first).catch(showError);
  }, [store, first]);

  function bind() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.provider.update)) return;
    chooseSupplier(navigation, (supplier) => {
      withLoading(() => store.bindLocalSupp(supplier))
        .then(() => Toast.success(t('saveSuccess')))
        .catch(showError);
    });
  }

  const open = (next: QueryType) => () =>
    navigation.push(route.name, { item: { ...basicItem, suppId, suppName }, queryType: next });
  const actions = [
    { title: t('checkGoods'), onPress: open('checkGoods') },
    ...(suppId ? [{ title: t('purchaseRecords'), onPress: open('bill') }] : []),
  ];

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isTab ? 'supplierShop' : TITLES[queryType])}
      />
      <DuoContentSafeAreaView>
        {isTab ? (
          <>
            <SupplierDetailHeader
              shop={basicItem}
              isBound={Boolean(suppId)}
              hasRoundLogo={hasRoundLogo}
              actions={actions}
            />
            {mayNameSuppliers() ? <BindLocalSuppView suppName={suppName} onPress={bind} /> : null}
            <TabsView
              items={tabs.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
              activeItemIndex={tabs.findIndex(({ key }) => key === queryType)}
              onTabItemClick={(_index, { key }) => show(key)}
            />
          </>
        ) : null}
        <Page>
          <Content store={store} navigation={navigation} />
        </Page>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const TITLES: Record<string, TextKey> = { checkGoods: 'checkGoods', bill: 'purchaseRecords' };

const Content = observer(function Content(props: PartProps) {
  switch (props.store.queryType) {
    case 'ticket':
      return <Tickets {...props} />;
    case 'statistical':
      return <Ranking {...props} />;
    case 'checkGoods':
      return <CheckGoods {...props} />;
    case 'bill':
      return <Purchases {...props} />;
    default:
      return <Pictures {...props} />;
  }
});

const Tickets = observer(function Tickets({ store, navigation }: PartProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <PagedList
      store={store}
      autoLoad={false}
      sections={store.sections}
      contentContainerStyle={styles.tickets}
      renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
      renderItem={({ item }) => (
        <SuppStatBillCell item={item} onPress={() => openBill(navigation, item)} />
      )}
    />
  );
});

const Pictures = observer(function Pictures({ store, navigation }: PartProps) {
  const { statItem, basicItem, store: platform } = store;
  const { epid, sn, shopid } = { ...basicItem, ...statItem };
  return (
    <OneKeyDownload
      navigation={navigation}
      {...{ epid, sn, shopid }}
      {...platform.slbUse}
      shopName={basicItem.mpErpName}
      shopLogo={basicItem.mpErpAvatar}
    />
  );
});

const Ranking = observer(function Ranking({ store }: PartProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { statItemInfo, sort, orderBy } = store;
  return (
    <>
      <StatisticalHeader item={statItemInfo} />
      <Text style={styles.cardTitle}>{t('getGoodsRanking')}</Text>
      <PagedList
        store={store}
        autoLoad={false}
        extraData={sort}
        ItemSeparatorComponent={null}
        renderItem={({ item }) => {
          if (item.type === 'header') {
            return (
              <RankingHeader
                sort={sort}
                onSort={(next) => {
                  store.setSort(next);
                  store.reload().catch(showError);
                }}
              />
            );
          }
          if (item.type === 'footer') return <StatListFooter />;
          return <RankedStyleRow item={item} orderBy={orderBy} />;
        }}
      />
    </>
  );
});

const CheckGoods = observer(function CheckGoods({ store }: PartProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { checkGoodsType, checkGoodsTypeData, searchToken } = store;
  const isOwed = checkGoodsType === 'owe';
  return (
    <>
      <View style={styles.subTabs}>
        {checkGoodsTypeData.map(({ key, title }) => (
          <Touchable
            key={key}
            hitSlop={8}
            accessibilityRole="tab"
            aria-selected={key === checkGoodsType}
            onPress={() => store.showCheck(key).catch(showError)}
          >
            <Text
              style={[
                styles.subTab,
                {
                  color:
                    key === checkGoodsType ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor,
                },
              ]}
            >
              {title}
            </Text>
          </Touchable>
        ))}
      </View>
      <View style={styles.search}>
        <SearchBar
          style={styles.field}
          contentContainerStyle={styles.searchField}
          hint={t('searchByGoodsOrDress')}
          value={searchToken}
          onChangeText={(text) => store.setSearchToken(text)}
          onSubmitSearch={() => store.reload().catch(showError)}
        />
        <Text style={styles.hint}>{t('onlyShowThreeMonthInfo')}</Text>
      </View>
      {isOwed || !store.rowsByKey.size ? null : <SentStylesHead />}
      <Page>
        <PagedList
          key={checkGoodsType}
          store={store}
          autoLoad={false}
          ItemSeparatorComponent={isOwed ? null : undefined}
          renderItem={({ item }) =>
            isOwed ? (
              <CheckGoodsForOweCell
                item={item}
                onPress={() => withLoading(() => store.toggleOwed(item)).catch(showError)}
              />
            ) : (
              <SentStyleRow item={item} />
            )
          }
        />
      </Page>
    </>
  );
});

const Purchases = observer(function Purchases({ store, navigation }: PartProps) {
  return (
    <PagedList
      store={store}
      autoLoad={false}
      renderItem={({ item }) => (
        <GotPurchaseRow
          item={item}
          onPress={() => navigation.navigate('PurchaseDetailsScreen', { billId: item.id })}
        />
      )}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tickets: { paddingHorizontal: 12, paddingBottom: 24 },
    cardTitle: {
      ...text.heading,
      marginHorizontal: 12,
      padding: 12,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    subTabs: {
      flexDirection: 'row',
      gap: 28,
      paddingHorizontal: 16,
      paddingTop: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    subTab: { ...text.value, fontWeight: '500' },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
    searchField: { backgroundColor: colors.qk_primaryBackgroundColor },
    hint: { ...text.caption, maxWidth: '40%', marginRight: 12 },
  });
}
