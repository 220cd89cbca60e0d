/*
 * Lists the shops outside a chain, each with a tick and a button to edit its name there, over a
 * bar that sends the request. Both the ticks and the typed names live in the store, so the rows
 * hold no state of their own. Sending goes through joinChain; on success the opener is told by
 * onDone and the screen closes.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ChainShop } from './ChainSvc';
import { editShopName, joinChain } from './joinChain';
import { RequestAddChainShopStore } from './RequestAddChainShopStore';

/**
 * An absent rofaName becomes an empty string in the store and absent waitJoinShops an empty list,
 * so a first request needs chainUniCode alone.
 */
interface Params {
  chainUniCode: string;
  rofaName?: string;
  waitJoinShops?: ChainShop[];
  onDone?: () => void;
}

/** Chooses the shops that are to join a chain, and how its head office is to know them. */
export const RequestAddChainShopScreen = observer(function RequestAddChainShopScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { chainUniCode, rofaName, waitJoinShops, onDone } = route.params;
  // The waiting shops serve twice: they are ticked after the first response, and later they show
  // what was taken back. With 12 and 13 waiting and 13 unticked, the request names 13 as
  // withdrawn.
  const [store] = useState(
    () => new RequestAddChainShopStore(chainUniCode, rofaName, waitJoinShops),
  );

  async function join() {
    // False means that there was nothing to send or that sending failed, and the screen stays open
    // with its ticks and names. True covers shops that joined, that wait or that were withdrawn.
    if (!(await joinChain(store))) return;
    // The opener is told before the screen closes, and only after a success; leaving by the back
    // button does not call it.
    onDone?.();
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('joiningShops')} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          emptyText={t('allShopsInChain')}
          renderItem={({ item }) => <ShopRow store={store} shop={item} />}
        />
        <TickedBar
          ticked={store.ticked}
          rows={store.dataSource}
          action={t('request')}
          onPress={join}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: RequestAddChainShopStore;
  shop: ChainShop;
}

/**
 * Observes on its own, because what a child reads while it renders is not tracked by the screen's
 * observer. Without this a pressed tick would not redraw its row.
 */
const ShopRow = observer(function ShopRow({ store, shop }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // The store's dataSource makes new shop objects, so the tick is looked up by shopId and not by
  // object identity.
  const isTicked = store.ticked.has(shop);
  // Tick and edit button are siblings, not nested, so a press on the pencil changes the name and
  // leaves the tick alone.
  return (
    <View style={styles.row}>
      <Touchable
        role="checkbox"
        aria-checked={isTicked}
        style={styles.choice}
        onPress={() => store.ticked.toggle(shop)}
      >
        <Tick isOn={isTicked} />
        <Text style={styles.name} numberOfLines={1}>
          {shop.shopName}
        </Text>
      </Touchable>
      <Touchable
        role="button"
        aria-label={t('nameInChain')}
        hitSlop={12}
        onPress={() => editShopName(store, shop)}
      >
        <IconFont name="danju-bianji" size={18} color={colors.qk_primaryColor} />
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  // The choice repeats the row's minimum height, so a press above or below the text still toggles
  // the tick.
  return StyleSheet.create({
    row: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    choice: { flex: 1, minHeight: 52, flexDirection: 'row', alignItems: 'center', gap: 12 },
    name: { ...texts(theme).name, flex: 1 },
  });
}
