import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';

interface Props {
  /** After what customers get a message. */
  whenId: string;
  /** How many messages the shop has left. */
  smsBalance: string;
  onDone: () => void;
}

/** Reminds the shop of the messages that its customers get, or soon won't. */
export function SmsGiveAwayNotifyView({ whenId, smsBalance, onDone }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.box}>
      <Text style={styles.title}>{t('smsReminderTitle')}</Text>
      <View style={styles.content}>
        <Text style={styles.text}>{t('smsReminderText', { when: whenId, num: smsBalance })}</Text>
      </View>
      <TouchableOpacity style={styles.footer} accessibilityRole="button" onPress={onDone}>
        <Text style={styles.confirm}>{t('iKnow')}</Text>
      </TouchableOpacity>
    </View>
  );
}

SmsGiveAwayNotifyView.show = (props: Props, onModalDidHidden: () => void) =>
  PopupHost.show(<SmsGiveAwayNotifyView {...props} />, { maskClosable: false, onModalDidHidden });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 300,
      minHeight: 100,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.name, marginVertical: 20, textAlign: 'center', fontWeight: '500' },
    content: { height: 80, marginHorizontal: 20, marginBottom: 20, paddingHorizontal: 10 },
    text: { ...text.body, lineHeight: 22 },
    footer: {
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: 2 * StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    confirm: { ...text.name, color: colors.qk_primaryColor },
  });
}
