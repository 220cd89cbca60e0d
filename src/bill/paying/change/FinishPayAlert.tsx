/*
 * Asks the cashier to confirm the end of a payment, and lets him switch the question off for the
 * future. The choice is kept in AppStorage, where isAskedNoMore reads it; if loading fails it
 * answers false, so the question is rather asked once too often. The alert shows itself whatever
 * is stored, so a caller has to ask isAskedNoMore first.
 */
import { useContext, useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { Tick } from '../../../components/icons/Tick';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { AppStorage } from '../../../core/AppStorage';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';

/**
 * Loading and saving share this key; otherwise a ticked box would never be found again.
 */
const FLAG = { key: 'KEY_CALCULATOR_PAY_ALERT' };

/** The cashier doesn't want to be asked any more. */
export const isAskedNoMore = (): Promise<boolean> =>
  AppStorage.load<boolean>(FLAG).catch(() => false);

interface Props {
  /**
   * Left out or zero, the line with the change isn't shown.
   */
  change?: number;
  /**
   * Called only after confirming; cancelling just closes the popup.
   */
  onConfirm?: () => void;
}

/** Asks before the calculator ends a payment. */
export function FinishPayAlert({ change, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  // Unticked until the stored choice has been loaded.
  const [isChecked, setChecked] = useState(false);
  // Runs once, when the alert appears, so that the box shows an earlier choice.
  useEffect(() => {
    isAskedNoMore().then(setChecked);
  }, []);

  return (
    <View style={styles.box}>
      <Text style={styles.title}>{t('hint')}</Text>
      <Text style={styles.message}>{t('confirmFinishPayment')}</Text>
      {change ? (
        <Text style={styles.change}>{`${t('changeToGive')} ${moneyText(change)}`}</Text>
      ) : null}
      <Touchable
        style={styles.check}
        hitSlop={10}
        role="checkbox"
        aria-checked={isChecked}
        onPress={() => {
          // The box and the storage both get the opposite of what this render shows, so they
          // agree.
          setChecked(!isChecked);
          // Saved at the touch and not on confirming, so the choice stays even if the cashier then
          // cancels.
          AppStorage.save({ ...FLAG, data: !isChecked });
        }}
      >
        <Tick isOn={isChecked} size={16} />
        <Text style={styles.checkText}>{t('dontRemindAgain')}</Text>
      </Touchable>
      <View style={styles.buttons}>
        <Pressable role="button" style={styles.button} onPress={() => popup.close()}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </Pressable>
        <View style={styles.line} />
        <Pressable
          role="button"
          style={styles.button}
          onPress={async () => {
            // The popup is gone before the caller goes on, so its next step doesn't run beneath an
            // open alert.
            await popup.close();
            onConfirm?.();
          }}
        >
          <Text style={styles.confirm}>{t('confirm')}</Text>
        </Pressable>
      </View>
    </View>
  );
}

/**
 * The box clips its content, so that the button row keeps to the rounded corners.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 280,
      paddingTop: 20,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    message: { ...text.label, marginTop: 14, marginHorizontal: 20, textAlign: 'center' },
    change: { ...text.amount, marginTop: 8, textAlign: 'center', color: colors.qk_orangeColor },
    check: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      marginVertical: 18,
    },
    checkText: text.caption,
    buttons: {
      height: 44,
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    line: { width: StyleSheet.hairlineWidth, backgroundColor: colors.qk_popBorderColor },
    cancel: text.value,
    confirm: { ...text.link, fontWeight: '600' },
  });
}
