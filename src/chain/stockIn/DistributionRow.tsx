/*
 * Draws one distribution bill as a card and keeps no state of its own. What appears follows from
 * the bill's fields and the user's rights, and taps go back to the parent through the two
 * callbacks. The card and its details button both call onOpen, while the button for taking in
 * exists only when onStockIn is given.
 */
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { Touchable } from '../../components/form/Touchable';
import { StatusTag } from '../../components/list/StatusTag';
import { AppAlert } from '../../components/popup/AppAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { takeInText } from '../../purchase/ticket/takeInText';
import type { DistributionBill } from './DistributionBill';

/**
 * The row doesn't judge by itself whether a bill can still be taken in: leaving out onStockIn is
 * how the parent says that it can't.
 */
interface Props {
  bill: DistributionBill;
  onOpen: () => void;
  /** Left out for what is in stock. */
  onStockIn?: () => void;
}

/** A bill of the head office or a wholesaler. */
export function DistributionRow({ bill, onOpen, onStockIn }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, proDate, orgName, totalNum, totalMoney, rem, updatedDate } = bill;
  // Both flags are numbers that may be 0 or absent. They are tested with a ternary that gives
  // null, since a bare 0 from "&&" would be rendered as text outside a Text, which React Native
  // refuses.
  const { changedFlag, withdrawnFlag } = bill;
  // The right alone isn't enough to show the sum, because totalMoney may be absent. It is compared
  // with undefined, so that a sum of 0 still appears.
  const seesMoney = PermissionSvc.hasGeneralPermission(Generals.purprice);
  // An empty remark gets no button. The wording of the last button follows the sign of the pieces:
  // with totalNum -3 takeInText gets true, with 3 it gets false.
  return (
    // Its own button says the same to who can't press the card.
    <TouchableOpacity style={styles.card} focusable={false} onPress={onOpen}>
      <View style={styles.line}>
        <Text style={styles.name} numberOfLines={1}>
          {bill.vxCaption?.suppId || t('provider')}
        </Text>
        {changedFlag ? <StatusTag text={t('changedBySender')} status="orange" /> : null}
        {withdrawnFlag ? <StatusTag text={t('withdrawnBySender')} status="orange" /> : null}
      </View>
      <View style={styles.line}>
        <Text style={[styles.note, styles.wide]} numberOfLines={1}>
          {`${billNo}  ${DateUtl.dateText(proDate)}`}
        </Text>
        <Text style={styles.note}>{DateUtl.monthDayTimeText(updatedDate)}</Text>
      </View>
      <View style={styles.line}>
        <Text style={styles.body} numberOfLines={1}>
          {orgName}
        </Text>
        <Text style={styles.body}>{piecesText(totalNum)}</Text>
        {seesMoney && totalMoney !== undefined ? (
          <Text style={styles.amount}>{moneyText(totalMoney)}</Text>
        ) : null}
      </View>
      <View style={[styles.line, styles.actions]}>
        {rem ? (
          <Touchable
            hitSlop={6}
            style={styles.button}
            accessibilityRole="button"
            onPress={() => AppAlert.alert(t('remark'), rem)}
          >
            <Text style={styles.plain}>{t('remark')}</Text>
          </Touchable>
        ) : null}
        <Touchable hitSlop={6} style={styles.button} accessibilityRole="button" onPress={onOpen}>
          <Text style={styles.plain}>{t('viewDetails')}</Text>
        </Touchable>
        {onStockIn ? (
          <SecondaryButton isSmall text={t(takeInText(totalNum < 0))} onPress={onStockIn} />
        ) : null}
      </View>
    </TouchableOpacity>
  );
}

/**
 * The automatic left margin pushes the amount to the right edge, and body may shrink so that a
 * long orgName gives way to it. The actions wrap onto a second line when the buttons don't fit
 * beside each other.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 8,
      marginTop: 10,
      marginHorizontal: 10,
      padding: 12,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    name: { ...text.heading, flex: 1 },
    note: text.note,
    wide: { flex: 1 },
    actions: { flexWrap: 'wrap', justifyContent: 'flex-end' },
    body: { ...text.body, flexShrink: 1 },
    amount: { ...text.amount, marginLeft: 'auto' },
    button: {
      height: 32,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderRadius: 16,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    plain: text.body,
  });
}
