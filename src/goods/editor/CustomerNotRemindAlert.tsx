import { useContext, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { PopupContext } from '../../components/popup/ModalContainer';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type LocalSettingKey, LocalSettings } from '../../core/parameters/LocalSettings';
import { t } from '../../core/texts/i18n';
import { CheckBox } from './CheckBox';

interface Props {
  title: string;
  subTitle: string;
  subTip: string;
  /** The setting that brings this reminder while it is "1". */
  showNotRemindKey: LocalSettingKey;
  onPressConfirm: () => void;
}

/** A question that one needn't be asked again. */
export function CustomerNotRemindAlert(props: Props) {
  const { title, subTitle, subTip, showNotRemindKey, onPressConfirm } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  const [isLastTime, setIsLastTime] = useState(false);

  async function confirm() {
    if (isLastTime) LocalSettings.setLocalSettingByKey(showNotRemindKey, '0');
    await popup.close();
    onPressConfirm();
  }

  return (
    <View style={[styles.card, { width }]}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.text}>{subTitle}</Text>
      <Text style={styles.tip}>{subTip}</Text>
      <CheckBox
        isEditing
        checked={isLastTime}
        onChange={setIsLastTime}
        style={styles.choice}
        label={t('dontRemindAgain')}
      >
        <Text style={styles.tip}>{t('dontRemindAgain')}</Text>
      </CheckBox>
      <View style={styles.footer}>
        <TouchableOpacity
          style={styles.button}
          accessibilityRole="button"
          onPress={() => popup.close()}
        >
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </TouchableOpacity>
        <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={confirm}>
          <Text style={styles.confirm}>{t('confirm')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      paddingTop: 18,
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    text: { ...text.value, marginTop: 12, textAlign: 'center' },
    tip: text.note,
    choice: { marginTop: 10, minHeight: 40 },
    footer: {
      flexDirection: 'row',
      marginTop: 10,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, height: 48, alignItems: 'center', justifyContent: 'center' },
    cancel: text.name,
    confirm: { ...text.name, color: colors.qk_primaryColor },
  });
}
