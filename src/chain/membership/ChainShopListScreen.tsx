import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainShopListStore } from './ChainShopListStore';
import { type ChainShop, JoinedFlag } from './ChainSvc';
import { ConnectCodeSheet } from './ConnectCodeSheet';

const TABS = [
  { key: JoinedFlag.joined, title: 'chainJoined' },
  { key: JoinedFlag.waiting, title: 'waitingToJoin' },
] as const;

/** The unit's shops in a chain, each with the code by which others find to the same head office. */
export const ChainShopListScreen = observer(function ChainShopListScreen({
  route,
}: ScreenProps<{ chainUniCode: string }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ChainShopListStore(route.params.chainUniCode));
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chainShops')} />
      <DuoContentSafeAreaView style={styles.page}>
        <TabsView
          items={TABS.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={TABS.findIndex(({ key }) => key === store.joinedFlag)}
          onTabItemClick={(_index, { key }) => store.show(key).catch(showError)}
        />
        <View style={styles.page}>
          <PagedList store={store} renderItem={({ item }) => <ShopRow shop={item} />} />
        </View>
      </DuoContentSafeAreaView>
    </View>
  );
});

function ShopRow({ shop: { shopName, connectCode } }: { shop: ChainShop }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.name} numberOfLines={1}>
        {shopName}
      </Text>
      {connectCode ? (
        <Touchable
          role="button"
          hitSlop={8}
          style={styles.button}
          onPress={() => ConnectCodeSheet.show(connectCode, shopName)}
        >
          <Text style={styles.buttonText}>{t('connectCode')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    row: {
      minHeight: 54,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.name, flex: 1 },
    button: {
      height: 30,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderRadius: 15,
      borderWidth: 1,
      borderColor: colors.qk_primaryColor,
    },
    buttonText: { ...text.note, color: colors.qk_primaryColor },
  });
}
