/*
 * Lets someone tick further coupons for a sticker and hands the enlarged list back to the screen
 * that opened this one. One store, made from the coupons in the route, holds the search word, the
 * coupons read and the ticks. Typing sets the word and reloads, a press on a row goes to the
 * store's toggle, and saving passes the store's choice to the route's callback. Nothing leaves
 * this screen before that, so going back without saving drops the ticks.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { FormFooter } from '../../components/form/FormFooter';
import { Tick } from '../../components/icons/Tick';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { Coupon } from '../../marketing/coupons/Coupon';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MOST_COUPONS } from '../stickerFunctions';
import { PasterCouponCell } from './PasterCouponCell';
import { PasterCouponStore } from './PasterCouponStore';

interface Params {
  /** Those that the sticker gives already. */
  coupons: Coupon[];
  /**
   * Gets the whole list, those given already followed by the newly ticked ones, so the caller can
   * put it in place of its own.
   */
  onConfirm: (coupons: Coupon[]) => void;
}

/** Adds coupons to those that a sticker gives. */
export const PasterCouponChooseScreen = observer(function PasterCouponChooseScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The function runs on the first render only, which keeps the ticks and the search word through
  // later renders. Coupons put into the route afterwards would not reach the store.
  const [store] = useState(() => new PasterCouponStore(route.params.coupons));

  function search(text: string) {
    // The reload takes no argument, so the word has to be in the store before it starts.
    store.setSearchToken(text);
    // The list says itself when it can't be read.
    store.reload().catch(() => undefined);
  }

  function save() {
    // With nothing ticked this hands back the same coupons in a new array.
    route.params.onConfirm(store.choice);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseCoupons')} />
      <DuoContentSafeAreaView>
        <SearchBar value={store.searchToken} onChangeText={search} />
        <Text style={styles.tip}>{t('stickerCouponsTip', { count: MOST_COUPONS })}</Text>
        <PagedList
          store={store}
          sections={store.sections}
          contentContainerStyle={styles.list}
          keyboardShouldPersistTaps="handled"
          emptyText={t('noMoreCouponsInfo')}
          ItemSeparatorComponent={Gap}
          renderSectionHeader={({ section }) => (
            <Text style={styles.section}>{t(section.key)}</Text>
          )}
          renderItem={({ item }) => <Row store={store} coupon={item} />}
        />
        <FormFooter text={t('save')} onClick={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: PasterCouponStore;
  coupon: Coupon;
}

/**
 * An observer of its own, so that a change of the ticks redraws the rows that read them, without
 * relying on the list to call renderItem again.
 */
const Row = observer(function Row({ store, coupon }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // A coupon that the sticker gives already has no onPress, so it is drawn as a plain card with a
  // word and can't be unticked here.
  if (store.isAdded(coupon)) {
    return (
      <PasterCouponCell coupon={coupon}>
        <Text style={styles.added}>{t('stickerCouponAdded')}</Text>
      </PasterCouponCell>
    );
  }
  const isTicked = store.ticked.has(coupon);
  return (
    <PasterCouponCell coupon={coupon} isTicked={isTicked} onPress={() => store.toggle(coupon)}>
      <Tick isOn={isTicked} />
    </PasterCouponCell>
  );
});

const Gap = () => <SeparatorLine height={10} transparent />;

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tip: { ...text.note, paddingHorizontal: 16, paddingVertical: 10 },
    list: { paddingHorizontal: 10, paddingBottom: 20 },
    section: {
      ...text.heading,
      paddingVertical: 10,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    added: { ...text.body, color: colors.qk_primaryColor },
  });
}
