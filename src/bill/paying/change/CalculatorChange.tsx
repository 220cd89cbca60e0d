/*
 * Shows a popup in which the cashier enters the cash received and sees the change to give or the
 * sum still missing. Each entry is kept as state, and the change is worked out anew from it on
 * every render. Finishing closes the popup and then hands the change to the caller; closing or
 * cancelling reports nothing. The view closes itself through PopupContext, so it has to be shown
 * within a popup, as show does.
 */
import { useContext, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { AmountField } from '../../../components/form/AmountField';
import { endEditing } from '../../../components/form/endEditing';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { PopupHost } from '../../../components/popup/PopupHost';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { minus } from '../../../core/numbers/DecimalMath';
import { shortFigure } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { amountInField, moneyText } from '../../../core/texts/moneyText';
import { track } from '../../../core/usage/track';

interface Props {
  /** What the customer has to pay in cash. */
  value: number;
  /** What he has handed over, if that is known already. */
  given?: number;
  /**
   * Called only when the payment is finished, with a change of zero or more.
   */
  onFinishPayment: (change: number) => void;
}

/** Works out the change for the notes that the customer hands over. */
function CalculatorChangeView({ value, given = 0, onFinishPayment }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // The cross, the cancel button and finish all close through this.
  const popup = useContext(PopupContext);
  // Only the starting value: a later change of given wouldn't alter what is in the field.
  const [received, setReceived] = useState(given);

  // Nothing entered counts as the exact sum, so the payment can be finished without typing. With
  // 80 due, 100 received gives 20, and 50 gives -30.
  const change = received ? minus(received, value) : 0;
  // Decides both the label and whether the payment can be finished. The sum is shown without its
  // sign, so -30 reads as 30 still missing.
  const isEnough = change >= 0;

  async function finish() {
    endEditing();
    track('UA_GIVE_CHANGE');
    // Waits until the popup is closed, so that whatever the caller does next, such as opening
    // another popup, doesn't meet this one.
    await popup.close();
    onFinishPayment(change);
  }

  // The amount due stands in the empty field as a placeholder only; it isn't taken over as
  // received.
  return (
    <View style={styles.box}>
      <Text style={styles.title}>{t('giveChange')}</Text>
      <Touchable
        role="button"
        aria-label={t('close')}
        style={styles.close}
        hitSlop={10}
        onPress={() => popup.close()}
      >
        <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
      <View style={styles.row}>
        <Text style={styles.label}>{t('cashDue')}</Text>
        <Text style={styles.value}>{moneyText(value)}</Text>
      </View>
      <View style={styles.row}>
        <Text style={styles.label}>{t('cashReceived')}</Text>
        <AmountField
          title={t('cashReceived')}
          autoFocus
          style={styles.input}
          value={received}
          placeholder={shortFigure(amountInField(value))}
          onChange={setReceived}
        />
      </View>
      <View style={styles.row}>
        <Text style={styles.label}>{t(isEnough ? 'changeToGive' : 'stillMissing')}</Text>
        <Text testID="change" style={[styles.value, styles.change]}>
          {moneyText(Math.abs(change))}
        </Text>
      </View>
      <View style={styles.buttons}>
        <Pressable role="button" style={styles.button} onPress={() => popup.close()}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </Pressable>
        <View style={styles.line} />
        <Pressable role="button" style={styles.button} disabled={!isEnough} onPress={finish}>
          <Text style={[styles.confirm, !isEnough && styles.disabled]}>{t('finishPayment')}</Text>
        </Pressable>
      </View>
    </View>
  );
}

export const CalculatorChange = {
  show(props: Props) {
    // A touch beside the box doesn't close it, so that a typed amount isn't lost by accident.
    // Nothing is returned: the result comes through onFinishPayment alone.
    PopupHost.show(<CalculatorChangeView {...props} />, { maskClosable: false });
  },
};

/**
 * The two sums share the value style, and the change is laid over it in larger type because it is
 * what the cashier has to read off.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      minHeight: 214,
      paddingTop: 16,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.amount, marginBottom: 12, fontWeight: 'bold', textAlign: 'center' },
    close: {
      position: 'absolute',
      top: 16,
      right: 16,
      width: 20,
      height: 20,
      alignItems: 'center',
      justifyContent: 'center',
    },
    row: {
      height: 48,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 24,
    },
    label: text.label,
    value: {
      fontSize: ScreenScale.fontSize(20),
      fontWeight: '500',
      color: colors.qk_primaryInfoColor,
    },
    input: {
      width: 104,
      height: 36,
      paddingHorizontal: 8,
      borderRadius: 6,
      borderWidth: 1,
      borderColor: colors.qk_primaryColor,
    },
    change: {
      fontSize: ScreenScale.fontSize(26),
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    buttons: {
      height: 48,
      marginTop: 12,
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    line: { width: StyleSheet.hairlineWidth, backgroundColor: colors.qk_popBorderColor },
    cancel: text.name,
    confirm: { ...text.heading, color: colors.qk_primaryColor },
    disabled: { color: colors.qk_quaternaryInfoColor },
  });
}
