/*
 * Draws one merchant as a card with its state, number, shops and up to two buttons. The state code
 * goes through merchantState, which yields the tag, its colour and perhaps an action; the buttons
 * hand the whole row back to the parent, which does the work. The card itself loads and changes
 * nothing.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { captioned, listed } from '../../core/texts/punctuation';
import type { MerchantRow } from './merchantApi';
import { merchantState } from './merchantState';

interface Props {
  merchant: MerchantRow;
  /**
   * Called just for states that have an action. It isn't told which one, so the parent must derive
   * it from the row's state in the same way.
   */
  onAction: (merchant: MerchantRow) => void;
  /** Left out for those who may not see the wallet, and for merchants without one. */
  onWallet?: (merchant: MerchantRow) => void;
}

/** A merchant: how far he is, for which shops he collects, and what there is to do. */
export const MerchantCardItem = memo(function MerchantCardItem(props: Props) {
  // memo compares the props shallowly and the card observes no store, so a changed merchant has to
  // arrive as a new object; a change inside the old one wouldn't be drawn.
  const { merchant, onAction, onWallet } = props;
  const { name, merchantId, state, reason, shopNames } = merchant;
  const styles = withPropsStyles(useTheme(), getStyles);
  // The tone is used as a key of the styles below, so each tone that merchantState returns needs a
  // style of that name.
  const { tag, tone, action } = merchantState(state);
  // A hitSlop of 5 makes a button of 34 points 44 high to the finger. Side by side, the two slops
  // take 10 of the gap of 12, so the touch areas don't overlap.
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Text style={styles.title} numberOfLines={2}>
          {name}
        </Text>
        <Text style={[styles.tag, styles[tone]]}>{t(tag)}</Text>
      </View>
      <Text style={styles.line}>{captioned(t('merchantNumber'), merchantId)}</Text>
      <Text style={styles.line}>
        {captioned(t('shopsOfMerchant'), listed(shopNames) || t('none'))}
      </Text>
      {reason ? <Text style={styles.warning}>{reason}</Text> : null}
      <View style={styles.buttons}>
        {action ? (
          <Touchable
            hitSlop={5}
            style={styles.button}
            accessibilityRole="button"
            onPress={() => onAction(merchant)}
          >
            <Text style={styles.buttonText}>{t(action.title)}</Text>
          </Touchable>
        ) : null}
        {onWallet ? (
          <Touchable
            hitSlop={5}
            style={[styles.button, styles.wallet]}
            accessibilityRole="button"
            onPress={() => onWallet(merchant)}
          >
            <Text style={styles.walletText}>{t('wallet')}</Text>
          </Touchable>
        ) : null}
      </View>
    </View>
  );
});

/**
 * Half of the button's minimum height of 34 is its radius of 17, which gives round ends; change
 * them together.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 12,
      marginTop: 12,
      padding: 16,
      gap: 6,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
    title: { ...text.heading, flexShrink: 1 },
    tag: text.note,
    good: { color: colors.qk_greenTagColor },
    waiting: { color: colors.qk_orangeTagColor },
    bad: { color: colors.qk_grayTagColor },
    line: text.note,
    warning: { ...text.note, color: colors.qk_orangeColor },
    buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: 12, marginTop: 6 },
    button: {
      minHeight: 34,
      paddingHorizontal: 18,
      borderRadius: 17,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      justifyContent: 'center',
    },
    buttonText: { ...text.body, color: colors.qk_primaryInfoColor },
    wallet: { borderColor: colors.qk_orangeColor },
    walletText: { ...text.body, color: colors.qk_orangeColor },
  });
}
