/*
 * Shows a sheet over the lower part of the screen, in which the user picks one of the shops in
 * shopManageStore and confirms to switch to it. Opening it asks the store for the list, and the
 * observer redraws as the loading state, the failure or the shops change there. A tap on a shop
 * only marks it in local state; the switch starts with the confirm button, through switchShop. The
 * backdrop and the cancel button go back without switching.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { UnreadView } from '../../components/list/UnreadView';
import { WaitingSign } from '../../components/list/WaitingSign';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useDuoContextChangeReason } from '../../duo/DuoContextDraft';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { AuthorisedShop } from '../../staff/shops/ShopManageStore';
import { switchShop } from '../switchShop';

/** The sample shops of the demonstration centre, one for each industry, and the user's own to return to. */
export const ShopSelScreen = observer(function ShopSelScreen({ navigation }: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { shopManageStore, commonStore } = stores;
  // Undefined until the first tap. The choice lives only in this component, so closing the sheet
  // drops it and commonStore stays as it was.
  const [chosen, setChosen] = useState<AuthorisedShop>();
  // A refusal has two effects below: it disables the confirm button whatever is chosen, and its
  // text stands under the button as the reason.
  const refusal = useDuoContextChangeReason();
  // Before a tap the mark falls back to the current shop. With shopId 7 and nothing chosen, shop 7
  // is marked; after a tap on shop 9, chosenId is 9 and the mark moves there.
  const chosenId = chosen?.id ?? commonStore.shopId;

  // The empty dependency list asks for the shops when the sheet is mounted and not again on the
  // renders that the arriving list causes.
  useEffect(() => {
    stores.shopManageStore.getShopList();
  }, []);

  // The waiting sign needs both a running load and an empty list, so a reload leaves the shops
  // already there in view. Confirm stays disabled while nothing is chosen, and also when the
  // current shop is tapped: its mark shows, but there is nothing to switch to.
  return (
    <View style={styles.page}>
      <Pressable style={styles.backdrop} onPress={() => navigation.goBack()} />
      <View style={styles.sheet}>
        <View style={styles.header}>
          <Text role="heading" style={styles.title}>
            {t('chooseIndustry')}
          </Text>
          <Touchable
            hitSlop={12}
            style={styles.cancel}
            accessibilityRole="button"
            onPress={() => navigation.goBack()}
          >
            <Text style={styles.cancelText}>{t('cancel')}</Text>
          </Touchable>
        </View>
        <ScrollView contentContainerStyle={styles.grid}>
          {shopManageStore.isLoading && !shopManageStore.list.length && <WaitingSign />}
          {shopManageStore.isUnread ? (
            <UnreadView
              error={shopManageStore.failure}
              onRetry={() => shopManageStore.getShopList()}
            />
          ) : null}
          {shopManageStore.list.map((shop) => {
            // Compared by id and not by object, because the fallback from commonStore is only an
            // id and a reloaded list may hold new objects for the same shops.
            const isChosen = shop.id === chosenId;
            return (
              <View key={shop.id} style={styles.cell}>
                <TouchableOpacity
                  accessibilityRole="radio"
                  aria-checked={isChosen}
                  style={[styles.shop, isChosen && styles.chosen]}
                  onPress={() => setChosen(shop)}
                >
                  <Text
                    numberOfLines={2}
                    style={[styles.name, isChosen && { color: colors.qk_primaryColor }]}
                  >
                    {shop.name}
                  </Text>
                </TouchableOpacity>
              </View>
            );
          })}
        </ScrollView>
        <ConfirmButton
          style={styles.confirm}
          text={t('confirm')}
          disabled={!chosen || chosen.id === commonStore.shopId || Boolean(refusal)}
          onClick={() => chosen && switchShop(chosen, true)}
        />
        <Text style={styles.reason}>{refusal}</Text>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Three cells of 33.33% make 99.99% and fit in one row; 33.34% would make 100.02% and wrap the
  // third. The cells space themselves by padding, since a gap would also push the third one down.
  // The minHeight of the reason keeps its line free while there is no refusal, so a short one does
  // not move the button.
  return StyleSheet.create({
    page: { flex: 1, justifyContent: 'flex-end' },
    backdrop: { ...StyleSheet.absoluteFill, backgroundColor: '#00000055' },
    sheet: {
      height: '70%',
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      borderTopLeftRadius: 15,
      borderTopRightRadius: 15,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: { height: 52, alignItems: 'center', justifyContent: 'center' },
    title: { ...text.amount, fontWeight: '600' },
    cancel: { position: 'absolute', right: 16 },
    cancelText: { ...text.label, color: colors.qk_tertiaryInfoColor },
    grid: { flexDirection: 'row', flexWrap: 'wrap', padding: 10 },
    cell: { width: '33.33%', padding: 6 },
    shop: {
      minHeight: 44,
      paddingHorizontal: 8,
      borderRadius: 22,
      borderWidth: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderColor: 'transparent',
      backgroundColor: colors.qk_primaryFillColor,
    },
    chosen: {
      borderColor: colors.qk_primaryColor,
      backgroundColor: colors.qk_tertiaryNoticeBackgroundColor,
    },
    name: { ...text.body, textAlign: 'center', color: colors.qk_primaryInfoColor },
    confirm: { height: 36, borderRadius: 18, marginHorizontal: 16 },
    reason: {
      ...text.caption,
      minHeight: 20,
      marginVertical: 8,
      textAlign: 'center',
    },
  });
}
