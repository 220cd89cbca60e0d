import { StyleSheet, Text, View } from 'react-native';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { ConfirmButton } from '../form/ConfirmButton';
import { IconFont } from '../icons/IconFont';
import type { IconName } from '../icons/IconFontSet';
import { PopupHost } from '../popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { type AlertRules, setAlertTimesByType } from './alertRules';
import { ReminderFrame } from './ReminderFrame';

/** What a reminder is about. */
export const RemindType = { birthday: 101, activity: 102 } as const;
type RemindType = (typeof RemindType)[keyof typeof RemindType];

interface Kind {
  icon: IconName;
  title: TextKey;
  text?: TextKey;
  button: TextKey;
  /** Under which the statistics know it. */
  event: string;
  /** It may be put off. */
  canWait: boolean;
}

const KINDS: Record<RemindType, Kind> = {
  [RemindType.birthday]: {
    icon: 'ic_calendar',
    title: 'birthdayTip',
    button: 'toSet',
    canWait: true,
    event: 'textSms-生日引导',
  },
  [RemindType.activity]: {
    icon: 'ic_success',
    title: 'setSuccess',
    text: 'msgRemindTip',
    button: 'groupSendMsg',
    canWait: false,
    event: 'textSms-满减引导',
  },
};

interface Reminder {
  /** Its showings are counted under it. */
  id?: number;
  msgType: RemindType;
  /** In place of the usual text. */
  mainText?: string;
  alertRules?: AlertRules;
  /** What the main button does. */
  onPress: () => unknown;
}

function Content({ msgType, mainText, onPress }: Reminder) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { icon, title, text, button, canWait } = KINDS[msgType];
  return (
    <ReminderFrame msgType={msgType} canWait={canWait}>
      {(close) => (
        <View style={styles.box}>
          <IconFont
            circle
            name={icon}
            size={36}
            viewSize={72}
            color={colors.qk_primaryColor}
            backgroundColor={colors.qk_tertiaryNoticeBackgroundColor}
          />
          <Text role="heading" style={styles.title}>
            {t(title)}
          </Text>
          <Text style={styles.text}>{mainText ?? (text && t(text))}</Text>
          <ConfirmButton
            style={styles.button}
            text={t(button)}
            onClick={() => close().then(onPress)}
          />
        </View>
      )}
    </ReminderFrame>
  );
}

/** Reminds the user of something by itself. Whoever shows it has asked `canAlertByType` before. */
export const RemindView = {
  show(reminder: Reminder) {
    PopupHost.show(<Content {...reminder} />, { unique: true, maskClosable: false });
    const { id, msgType, alertRules } = reminder;
    if (id !== undefined) setAlertTimesByType(id, alertRules);
    const { event } = KINDS[msgType];
    AppMarketConfig.uploadEvent(event.split('-')[0], event, event);
    track('UA_ALERT', { step: event });
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      alignItems: 'center',
      gap: 12,
      paddingTop: 28,
      padding: 20,
      borderRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, textAlign: 'center' },
    text: { ...text.body, textAlign: 'center' },
    button: { alignSelf: 'stretch', marginTop: 8 },
  });
}
