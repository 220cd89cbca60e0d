/*
 * Lets the user tick the shops that collect through one merchant and saves the ticks together. The
 * screen makes a store for the merchant in the route, reads the shops into it and draws them; a
 * tap changes the store alone, and nothing is sent before Save. Leaving with unsaved ticks goes
 * through useUnsavedWork.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { Tick } from '../../components/icons/Tick';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type MerchantShop, MerchantShopStore, UseFlag } from './MerchantShopStore';

interface Params {
  /**
   * The merchant's row id, which the store sends as subMerchantId.
   */
  merchantId: number;
}

/** Says which shops collect through a merchant. */
export const MerchantShopScreen = observer(function MerchantShopScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { merchantId } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  // The store stays bound to the merchant it was made with for as long as the screen is mounted.
  const [store] = useState(() => new MerchantShopStore(merchantId));
  // hasChanges is a function so that the ticks are compared at the moment of leaving, not as they
  // were at the last render.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const { emptiness } = useReading(() => store.getMerchantShopList());

  // The screen closes only after the save has succeeded. A failure shows its message and leaves
  // the ticks in place for another try.
  async function save() {
    try {
      await withLoading(() => store.saveUseShop());
      Toast.success(t('operateSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  // Save stays disabled until the shops are read, while the list shows what useReading gives for
  // an empty one.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('shopsOfMerchant')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <View style={styles.warning}>
          <Text style={styles.warningText}>{t('oneMerchantForEachShop')}</Text>
        </View>
        <FlatList
          data={store.shopList}
          keyExtractor={({ id }) => String(id)}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={emptiness}
          contentContainerStyle={styles.list}
          renderItem={({ item }) => <ShopRow shop={item} store={store} />}
        />
        <FormFooter text={t('save')} disabled={!store.isLoaded} onClick={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The row observes nothing itself. It is redrawn because toggleChecked() puts a new array and a
 * new shop object in place, which the observing screen passes down.
 */
function ShopRow({ shop, store }: { shop: MerchantShop; store: MerchantShopStore }) {
  const { id, name, useFlag, note } = shop;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isChosen = useFlag === UseFlag.CHOSEN;
  // A shop without a useFlag counts as neither chosen nor locked and gets an empty tick.
  const isLocked = useFlag === UseFlag.LOCKED;
  // A locked shop shows its note where the tick would be and takes no taps; the store refuses to
  // toggle it as well.
  return (
    <ListViewTextArrowCell
      title={name}
      arrowHidden
      tapEnable={!isLocked}
      tapHandler={() => store.toggleChecked(id)}
      accessoryView={
        isLocked ? (
          <Text style={styles.note} numberOfLines={2}>
            {note}
          </Text>
        ) : (
          <Tick isOn={isChosen} />
        )
      }
    />
  );
}

/**
 * flexGrow lets the empty list fill the height. The note is held to 60% of the width so that the
 * shop's name keeps room.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    warning: {
      minHeight: 30,
      paddingVertical: 6,
      paddingHorizontal: 16,
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryNoticeBackgroundColor,
    },
    warningText: { ...text.caption, color: colors.qk_orangeColor },
    list: { flexGrow: 1 },
    note: { ...text.note, maxWidth: '60%', textAlign: 'right' },
  });
}
