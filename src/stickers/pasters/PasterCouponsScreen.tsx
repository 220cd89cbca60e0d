/*
 * Edits a sticker's list of coupons in local state and gives it back only on confirmation. Adding
 * opens the choosing screen with the current list and takes its answer as the new one; deleting
 * filters the list by id. The list from the route is left untouched and serves as the measure of
 * whether anything changed. That check goes to the hook for unsaved work, whose result is what the
 * header's back button calls.
 */
import { useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { Coupon } from '../../marketing/coupons/Coupon';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MOST_COUPONS } from '../stickerFunctions';
import { PasterCouponCell } from './PasterCouponCell';

interface Params {
  coupons: Coupon[];
  /**
   * Called from the confirm button alone, with the full list, which may be empty.
   */
  onConfirm: (coupons: Coupon[]) => void;
}

/** The coupons that a sticker gives to customers. */
export function PasterCouponsScreen({ navigation, route }: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Each edit sets a new array. Changing this one in place would also change the route's list, and
  // the two could no longer be told apart.
  const [coupons, setCoupons] = useState(route.params.coupons);
  // A ref and not state, because going back follows in the same call, before a state change would
  // show in a render.
  const isConfirmed = useRef(false);
  // The order counts: ids 3 and 7 give "3,7". Deleting 3 and choosing it again gives "7,3", which
  // is taken as a change. An empty list gives an empty string.
  const idsOf = (some: Coupon[]) => some.map(({ id }) => id).join();
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isConfirmed.current && idsOf(coupons) !== idsOf(route.params.coupons),
  });
  // Turns off the way to the choosing screen once no further coupon fits. Deleting one turns it on
  // again, as this is worked out anew on each render.
  const isFull = coupons.length >= MOST_COUPONS;

  function confirm() {
    // Has to come before going back, or the check for changes would still take the confirmed list
    // for unsaved work.
    isConfirmed.current = true;
    route.params.onConfirm(coupons);
    navigation.goBack();
  }

  // The choosing screen gets the list as edited so far and not the one from the route, so a coupon
  // just deleted can be ticked there again. It answers with the whole list, which is why
  // setCoupons can serve as its callback unwrapped.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('coupons')} onLeftClickHandler={leave} />
      <DuoContentSafeAreaView>
        <View style={styles.header}>
          <Text style={styles.title}>
            {t('stickerCouponsChosen', { count: coupons.length })}
            <Text style={styles.limit}>
              {`  ${t('stickerCouponsLimit', { count: MOST_COUPONS })}`}
            </Text>
          </Text>
          <DebouncedTouchable
            hitSlop={10}
            accessibilityRole="button"
            disabled={isFull}
            onPress={() =>
              navigation.navigate('PasterCouponChooseScreen', {
                coupons,
                onConfirm: setCoupons,
              })
            }
          >
            <Text style={[styles.add, isFull && styles.faded]}>{t('addition')}</Text>
          </DebouncedTouchable>
        </View>
        <FlatList
          data={coupons}
          contentContainerStyle={styles.list}
          keyExtractor={({ id }) => String(id)}
          ItemSeparatorComponent={Gap}
          ListEmptyComponent={<EmptyView desc={t('noMoreCouponsInfo')} />}
          renderItem={({ item }) => (
            <PasterCouponCell coupon={item}>
              <DebouncedTouchable
                hitSlop={10}
                accessibilityRole="button"
                accessibilityLabel={t('stickerRemove', { name: item.title })}
                onPress={() => setCoupons(coupons.filter(({ id }) => id !== item.id))}
              >
                <Text style={styles.remove}>{t('delete')}</Text>
              </DebouncedTouchable>
            </PasterCouponCell>
          )}
        />
        <View style={styles.buttons}>
          <DebouncedTouchable
            style={styles.cancel}
            accessibilityRole="button"
            onPress={() => navigation.goBack()}
          >
            <Text style={styles.cancelText}>{t('cancel')}</Text>
          </DebouncedTouchable>
          <ConfirmButton style={styles.confirm} text={t('confirm')} onClick={confirm} />
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
}

/**
 * Stands outside the screen so that it stays the same component between renders; one made inside
 * would be mounted afresh each time.
 */
const Gap = () => <SeparatorLine height={12} transparent />;

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The list's flexGrow lets its content fill the height even when short, which gives the empty
  // view room.
  return StyleSheet.create({
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingVertical: 12,
    },
    title: text.heading,
    limit: text.note,
    add: text.link,
    faded: { color: colors.qk_quaternaryInfoColor },
    list: { flexGrow: 1, paddingHorizontal: 10, paddingBottom: 20 },
    remove: { ...text.body, color: colors.qk_redColor },
    buttons: { flexDirection: 'row', gap: 12, padding: 12 },
    cancel: {
      flex: 1,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderRadius: 22,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    cancelText: text.name,
    confirm: { flex: 1 },
  });
}
