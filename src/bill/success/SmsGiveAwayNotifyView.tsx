/*
 * Shows a pop-up with a reminder and two buttons, one to buy messages and one to confirm. It keeps
 * no state and doesn't close itself: a press just calls the caller's function, which has to hide
 * the pop-up. The static show puts it into PopupHost and passes on the callback for when it has
 * gone, which offerSms waits for.
 */
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  /** After what customers get a message. */
  whenId: string;
  /** How many messages the shop has left. */
  smsBalance: string;
  /**
   * Has to hide the pop-up, as offerSms does with PopupHost.hide, because the mask doesn't close
   * it.
   */
  onDone: () => void;
  /**
   * In offerSms this waits for the pop-up to hide before it navigates, so that it doesn't lie over
   * the recharge page.
   */
  onBuy: () => void;
}

/** Reminds the shop of the messages that its customers get, or soon won't. */
export function SmsGiveAwayNotifyView({ whenId, smsBalance, onDone, onBuy }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.box}>
      <Text style={styles.title}>{t('smsReminderTitle')}</Text>
      <View style={styles.content}>
        <Text style={styles.text}>{t('smsReminderText', { when: whenId, num: smsBalance })}</Text>
      </View>
      <View style={styles.footer}>
        <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={onBuy}>
          <Text style={styles.buy}>{t('smsRecharge')}</Text>
        </TouchableOpacity>
        <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={onDone}>
          <Text style={styles.confirm}>{t('iKnow')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

// The callback settles the promise in offerSms. If it never came, followUpSave would go on waiting
// and the bill wouldn't be printed.
SmsGiveAwayNotifyView.show = (props: Props, onModalDidHidden: () => void) =>
  PopupHost.show(<SmsGiveAwayNotifyView {...props} />, { maskClosable: false, onModalDidHidden });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Both buttons have flex 1 and share the width evenly: 150 each in a box of 300, less where
  // maxWidth narrows it.
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      minHeight: 100,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.name, marginVertical: 20, textAlign: 'center', fontWeight: '500' },
    content: { height: 80, marginHorizontal: 20, marginBottom: 20, paddingHorizontal: 10 },
    text: text.body,
    footer: {
      height: 50,
      flexDirection: 'row',
      borderTopWidth: 2 * StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    buy: text.name,
    confirm: { ...text.name, color: colors.qk_primaryColor },
  });
}
