/*
 * Shows the shops of one chain under two tabs, those that have joined and those that wait. The
 * chosen flag lives in the store: a pressed tab calls show, which sets the flag and reloads, and
 * the observing screen then marks the matching tab. A shop that has a connect code also gets a
 * button that opens the code in a sheet.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainShopListStore } from './ChainShopListStore';
import { type ChainShop, JoinedFlag } from './ChainSvc';
import { ConnectCodeSheet } from './ConnectCodeSheet';

/**
 * The keys are the flag values that the store sends with its request, so the key of a pressed tab
 * goes to show unchanged.
 */
const TABS = [
  { key: JoinedFlag.joined, title: 'chainJoined' },
  { key: JoinedFlag.waiting, title: 'waitingToJoin' },
] as const;

/** The unit's shops in a chain, each with the code by which others find to the same head office. */
export const ChainShopListScreen = observer(function ChainShopListScreen({
  route,
}: ScreenProps<{ chainUniCode: string; joinedFlag?: number }>) {
  const { chainUniCode, joinedFlag } = route.params;
  // The route's values seed the store on the first render only; later params do not reach it.
  // Without a joinedFlag the store starts with the joined shops.
  const [store] = useState(() => new ChainShopListStore(chainUniCode, joinedFlag));
  // The active tab is found by flag and not by position: flag 1 gives index 0 and flag 0 gives
  // index 1. A flag that has no tab, such as -1, gives -1.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chainShops')} />
      <DuoContentSafeAreaView>
        <TabsView
          items={TABS.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={TABS.findIndex(({ key }) => key === store.joinedFlag)}
          onTabItemClick={(_index, { key }) => store.show(key).catch(showError)}
        />
        <PagedList store={store} renderItem={({ item }) => <ShopRow shop={item} />} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The button is left out when connectCode is absent or empty, so the sheet is not opened from here
 * without something to draw.
 */
function ShopRow({ shop: { shopName, connectCode } }: { shop: ChainShop }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.name} numberOfLines={1}>
        {shopName}
      </Text>
      {connectCode ? (
        <SecondaryButton
          isSmall
          text={t('connectCode')}
          onPress={() => ConnectCodeSheet.show(connectCode, shopName)}
        />
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  // The name takes all the free width, which holds the button at the right edge and cuts a long
  // name to one line.
  return StyleSheet.create({
    row: {
      minHeight: 54,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...texts(theme).name, flex: 1 },
  });
}
