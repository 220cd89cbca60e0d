import { useContext, useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { type ModalHandle, PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Options {
  title?: string;
  message: string;
  /** For so many seconds it can't be confirmed yet. */
  delayConfirm?: number;
  /** Offers to keep the levels, and hands the choice over. */
  isShowSubTitle?: boolean;
  onConfirm: (keepsLevels?: boolean) => void;
  onCancel?: () => void;
}

let open: ModalHandle | undefined;

/** Asks before something that can't be taken back. One such question stands at a time. */
export const AdvancedAlert = {
  show(options: Options) {
    if (open) return;
    open = PopupHost.show(<Question {...options} />, {
      maskClosable: false,
      onModalDidHidden: () => {
        open = undefined;
      },
    });
  },
};

const SECOND_MS = 1000;

function Question(props: Options) {
  const {
    title = t('reminder'),
    message,
    delayConfirm = 0,
    isShowSubTitle,
    onConfirm,
    onCancel,
  } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [left, setLeft] = useState(delayConfirm);
  const [keepsLevels, setKeepsLevels] = useState(true);

  useEffect(() => {
    if (left <= 0) return;
    const timer = setTimeout(() => setLeft(left - 1), SECOND_MS);
    return () => clearTimeout(timer);
  }, [left]);

  async function confirm() {
    await popup.close();
    if (isShowSubTitle) onConfirm(keepsLevels);
    else onConfirm();
  }

  async function cancel() {
    await popup.close();
    onCancel?.();
  }

  const isWaiting = left > 0;
  return (
    <View style={styles.card}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.message}>{message}</Text>
      {isShowSubTitle ? (
        <View style={styles.choice}>
          <LabelledSwitch
            value={keepsLevels}
            onValueChange={setKeepsLevels}
            accessibilityLabel={t('keepMemberLevels')}
          >
            <Text style={styles.choiceText}>{t('keepMemberLevels')}</Text>
          </LabelledSwitch>
        </View>
      ) : null}
      <View style={styles.buttons}>
        <Pressable role="button" style={styles.button} onPress={cancel}>
          <Text style={styles.buttonText}>{t('cancel')}</Text>
        </Pressable>
        <Pressable
          role="button"
          style={[styles.button, styles.second]}
          disabled={isWaiting}
          onPress={confirm}
        >
          <Text style={[styles.buttonText, isWaiting && styles.waiting]}>
            {t('confirm') + (isWaiting ? ` (${left})` : '')}
          </Text>
        </Pressable>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    card: {
      width: 300,
      maxWidth: '100%',
      overflow: 'hidden',
      borderRadius: 8,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, marginTop: 16, marginHorizontal: 20, textAlign: 'center' },
    message: { ...text.body, marginHorizontal: 20, marginVertical: 14 },
    choice: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      marginHorizontal: 20,
      marginBottom: 14,
    },
    choiceText: text.body,
    buttons: {
      flexDirection: 'row',
      borderTopWidth: line,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    button: { flex: 1, height: 46, alignItems: 'center', justifyContent: 'center' },
    second: { borderLeftWidth: line, borderLeftColor: colors.qk_primaryBorderColor },
    buttonText: { ...text.name, color: colors.qk_popBlue },
    waiting: { color: colors.qk_tertiaryInfoColor },
  });
}
