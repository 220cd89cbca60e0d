import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { clickThrottle } from '../../components/form/clickThrottle';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { RefreshableList } from '../../components/list/RefreshableList';
import { RefreshState } from '../../components/list/RefreshState';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { SortableList } from '../../components/list/SortableList';
import { UnreadView } from '../../components/list/UnreadView';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { useDuoContextChangeReason } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { switchShop } from '../../login/switchShop';
import { ShopChooseCell } from './ShopChooseCell';
import type { AuthorisedShop } from './ShopManageStore';
import { ShopOrder } from './ShopOrder';

const PRESS_MS = 1000;
const SAME_SHOP_SECONDS = 3;

/** The shops in which the account may work: a tap goes there, and the boss puts them in order. */
export const ShopChangeScreen = observer(function ShopChangeScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { shopManageStore, userStore } = stores;
  const [order] = useState(() => new ShopOrder(shopManageStore));
  const refusal = useDuoContextChangeReason();
  const { isSorting } = order;
  const maySort = userStore.isBoss() && shopManageStore.list.length > 1;

  useEffect(() => {
    stores.shopManageStore.getShopList();
  }, []);

  const enter = useMemo(
    () =>
      clickThrottle((shop: AuthorisedShop) => {
        if (shop.checked) Toast.show(t('cantSwitchSameShop'), SAME_SHOP_SECONDS);
        else switchShop(shop);
      }, PRESS_MS),
    [],
  );

  function turnSorting() {
    if (!isSorting) track('UA_SHOP_SORT');
    order.setSorting(!isSorting);
  }

  async function sort(shops: AuthorisedShop[]) {
    try {
      if (await withLoading(() => order.save(shops))) Toast.show(t('storeSortSaved'));
    } catch (error) {
      AppAlert.alert(t('hint'), (error as Error).message || t('saveStoreSortFailed'));
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isSorting ? 'shopSort' : 'shopSwitch')}
        navigationRightItem={maySort ? t(isSorting ? 'outSort' : 'inSort') : undefined}
        onRightClickHandler={turnSorting}
      />
      <DuoContentSafeAreaView>
        <Text style={styles.tip}>{t(isSorting ? 'longPressDragForSort' : 'changeShopTip')}</Text>
        {isSorting ? null : (
          <>
            {refusal ? <Text style={styles.refusal}>{refusal}</Text> : null}
            <SearchBar
              historyKey="ShopChangeScreen"
              hint={t('Please enter the store name, address query')}
              value={order.searchToken}
              onChangeText={order.setSearchToken}
            />
          </>
        )}
        {isSorting ? (
          <SortableList
            items={order.all}
            itemKey={({ id }) => String(id)}
            onSort={sort}
            renderItem={({ name }) => (
              <View style={styles.sortRow}>
                <Text style={styles.name} numberOfLines={1}>
                  {name}
                </Text>
                <IconFont {...IconConfigs.drag} />
              </View>
            )}
          />
        ) : (
          <RefreshableList
            data={order.shown}
            extraData={refusal}
            estimatedItemSize={60}
            keyExtractor={({ id }: AuthorisedShop) => String(id)}
            refreshState={
              shopManageStore.refreshing ? RefreshState.HeaderRefreshing : RefreshState.Idle
            }
            onHeaderRefresh={shopManageStore.getShopList}
            ItemSeparatorComponent={SeparatorLine}
            keyboardShouldPersistTaps="handled"
            ListEmptyComponent={
              shopManageStore.isUnread ? (
                <UnreadView error={shopManageStore.failure} onRetry={shopManageStore.getShopList} />
              ) : null
            }
            renderItem={({ item }: { item: AuthorisedShop }) => (
              <ShopRow shop={item} isBlocked={Boolean(refusal)} onPress={() => enter(item)} />
            )}
          />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  shop: AuthorisedShop;
  isBlocked: boolean;
  onPress: () => void;
}

function ShopRow({ shop, isBlocked, onPress }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, vxCaption, checked, joinedChain, joinedLink } = shop;
  const isOff = isBlocked && !checked;
  return (
    <View style={isOff && styles.blocked} aria-disabled={isOff}>
      <ShopChooseCell
        canChecked={!isOff}
        imageSource={vxCaption?.logoFileId}
        title={name}
        subTitle={vxCaption?.addrId}
        onPress={onPress}
      >
        <View style={styles.notes}>
          {joinedChain ? <Text style={styles.chain}>{t('alreadyJoinedChain')}</Text> : null}
          {joinedLink ? <Text style={styles.link}>{t('Batch zeros are connected')}</Text> : null}
        </View>
      </ShopChooseCell>
      {checked ? <Text style={styles.tag}>{t('currentShop')}</Text> : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tip: {
      ...text.note,
      paddingHorizontal: 16,
      paddingVertical: 8,
      color: colors.qk_secondaryInfoColor,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    refusal: { ...text.note, paddingHorizontal: 16, paddingTop: 8, color: colors.qk_primaryColor },
    sortRow: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 20,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.value, flex: 1, color: colors.qk_primaryInfoColor },
    blocked: { opacity: 0.35 },
    notes: { alignItems: 'flex-end', gap: 2 },
    chain: { ...text.caption, color: colors.qk_greenColor },
    link: { ...text.caption, color: colors.qk_primaryColor },
    tag: {
      ...text.caption,
      position: 'absolute',
      top: 0,
      left: 0,
      paddingHorizontal: 6,
      borderBottomRightRadius: 6,
      color: '#FFF',
      backgroundColor: colors.qk_primaryColor,
    },
  });
}
