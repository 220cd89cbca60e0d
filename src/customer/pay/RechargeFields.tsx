/*
 * Draws the rows of a recharge that tell what comes on top of the paid money: tier, debts, gift
 * money, points and coupons. It keeps no state of its own. What it shows is read from the store
 * while drawing, and changes go back through the store's methods, so a new amount or a new
 * proposal from the rule redraws the rows by itself. Rows without anything to say are left out,
 * except for the gift money, which is there in any case.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { couponsText } from '../../core/texts/couponsText';
import { t } from '../../core/texts/i18n';
import { moneyInWords, moneyText } from '../../core/texts/moneyText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { RechargeStore } from './RechargeStore';
import { TierGift } from './TierGift';

/**
 * Without onReselect the row of the tier can still be pressed, but nothing happens.
 */
interface Props extends Pick<ScreenProps, 'navigation'> {
  store: RechargeStore;
  /** Chooses another tier. */
  onReselect?: () => void;
}

/** What a recharge brings besides its money. */
export const RechargeFields = observer(function RechargeFields(props: Props) {
  const { store, navigation, onReselect } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // These coupons have already passed the store's check of who may have some: for a customer who
  // may not, the list is empty and missesCoupons can bring a row that says why.
  const { fixedRechargeRuleItem: tier, coupons, enableGiftCoupon, billGivenCoupons } = store;
  // Without points in the shop their row is missing, and the store then counts the points of a
  // rule as 0.
  const { useScore } = stores.commonStore;
  // Who may not give points by hand gives what the rule adds.
  const isFixed = Boolean(tier) || !PermissionSvc.hasPermission(Features.customer.adjustScore);
  // Number is needed because num can be text: "2" and 3 make 5 here, while plain adding from 0
  // would join them to "023".
  const count = coupons.reduce((sum, { num }) => sum + Number(num), 0);
  const showCoupons = () => navigation.navigate('RechageGiftCouponDetailsScreen', { coupons });
  const showGivenCoupons = () =>
    navigation.navigate('CoupleCouponScreen', {
      store,
      type: 2,
      // Reloading replaces the given coupons in the store and leaves the typed entries alone. A
      // failure has to be caught here, as nobody awaits this promise.
      onUpdate: () => store.reloadGivenCoupons().catch(showError),
    });
  // The row of debts stands back when a tier is chosen, because the store then refuses the payment
  // with its own message. Pressing the money for a missed tier raises one account by the
  // difference: with 500 in cash and 600 needed, cash becomes 600. A gift of 0 is passed as empty
  // text, so that the placeholder shows and nobody has to delete a zero before typing.
  return (
    <View style={styles.group}>
      {tier ? (
        <FormEditorCell
          title={moneyInWords(Number(tier.num))}
          accessoryView={<TierGift tier={tier} />}
          onPress={onReselect ?? (() => undefined)}
          showSeparator
        />
      ) : null}
      {store.paidDebt && !tier ? (
        <FormEditorCell
          title={t('paysDebtFirst')}
          value={moneyText(store.paidDebt)}
          readOnly
          showSeparator
        />
      ) : null}
      {store.moneyForTier ? (
        <FormEditorCell
          title={t('moneyForTier')}
          value={moneyText(store.moneyForTier)}
          onPress={() => store.takeMoneyForTier()}
          showSeparator
        />
      ) : null}
      <FormEditorCell
        title={t('giftMoneyShort')}
        type="num"
        needRound
        isMoney
        value={store.giftMoney || ''}
        placeholder="0"
        readOnly={isFixed}
        showDefaultValue
        onType={(text) => store.giftMoneyChange(text)}
        onValueChange={(text) => store.giftMoneyChange(text)}
        showSeparator
      />
      {useScore ? (
        <FormEditorCell
          title={t('giftPoints')}
          type="num"
          value={store.giftScore || ''}
          placeholder="0"
          readOnly={isFixed}
          showDefaultValue
          onValueChange={(text) => store.giftScoreChange(text)}
          showSeparator
        />
      ) : null}
      {coupons.length ? (
        <FormSwitchCell
          title={t('giveCoupons')}
          style={styles.coupons}
          value={enableGiftCoupon}
          onValueChange={(isOn) => store.giftCouponChange(isOn)}
          subTitleView={
            enableGiftCoupon ? (
              <View style={styles.line}>
                <Text style={styles.note}>{t('givesCoupons', { count })}</Text>
                <Touchable hitSlop={12} accessibilityRole="button" onPress={showCoupons}>
                  <Text style={styles.link}>{t('viewDetails')}</Text>
                </Touchable>
              </View>
            ) : undefined
          }
        />
      ) : null}
      {store.missesCoupons ? (
        <FormEditorCell title={t('giveCoupons')} value={t('couponsForMembersOnly')} readOnly />
      ) : null}
      {billGivenCoupons.length ? (
        <FormEditorCell
          title={t('billCoupons')}
          value={couponsText(billGivenCoupons.length)}
          onPress={showGivenCoupons}
        />
      ) : null}
    </View>
  );
});

/**
 * The link spreads the note's text style first and sets its colour afterwards; the other way round
 * the note's colour could win.
 */
function getStyles(theme: Theme) {
  return StyleSheet.create({
    group: { marginTop: 10 },
    coupons: { paddingVertical: 8 },
    line: { flexDirection: 'row', gap: 12, marginTop: 4 },
    note: texts(theme).note,
    link: {
      ...texts(theme).note,
      color: theme.colors.qk_primaryColor,
      textDecorationLine: 'underline',
    },
  });
}
