import { useContext, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { BackPress } from '../../components/popup/BackPress';
import { PopupContext } from '../../components/popup/ModalContainer';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { PasswordSvc } from '../../login/PasswordSvc';
import type { KZError } from '../../net/KZError';
import { findFaceGuide } from './findFaceGuide';
import { passwordFault } from './passwordFault';

/** Sets the first password of an account. */
export function PasswordSetView() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const popup = useContext(PopupContext);
  const [password, setPassword] = useState('');
  const [warning, setWarning] = useState('');

  async function save() {
    // Whoever it belongs to: a new password needn't be the first that others try.
    const fault = passwordFault(password, true);
    if (fault) {
      setWarning(t(fault));
      return;
    }
    Toast.loading();
    try {
      await PasswordSvc.setFirst(password);
    } catch (error) {
      Toast.dismiss();
      setWarning((error as KZError).message);
      return;
    }
    Toast.success(t('passwordIsSet'));
    const showFaceGuide = await findFaceGuide().catch(() => undefined);
    await popup.close();
    showFaceGuide?.();
  }

  return (
    <View style={[styles.sheet, { paddingBottom: bottom + 20 }]}>
      <BackPress />
      <Text role="heading" style={styles.title}>
        {t('setPassword')}
      </Text>
      <Text style={styles.explanation}>{t('setPasswordHint')}</Text>
      <SecretTextInput
        secret
        secretValue={password}
        placeholder={t('passwordRules')}
        maxLength={16}
        style={styles.input}
        onChangeText={(text) => {
          setPassword(text);
          setWarning('');
        }}
        onSubmitEditing={save}
      />
      <Text style={styles.warning}>{warning}</Text>
      <ConfirmButton text={t('confirm')} onClick={save} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      padding: 20,
      borderTopLeftRadius: 16,
      borderTopRightRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: text.title,
    explanation: {
      ...text.body,
      marginTop: 8,
      marginBottom: 20,
      color: colors.qk_tertiaryInfoColor,
    },
    input: {
      paddingHorizontal: 12,
      borderRadius: 10,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    warning: { ...text.note, minHeight: 20, marginVertical: 8, color: colors.qk_redColor },
  });
}
