import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { authApi } from '../authApi';
import { TextLink } from './TextLink';
import { useCountdown } from './useCountdown';

interface Props {
  code: string;
  onChange: (code: string) => void;
  rowStyle?: StyleProp<ViewStyle>;
}

/** The code by which the user confirms on his own phone what can't be undone. */
export function OwnCodeField({ code, onChange, rowStyle }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [secondsLeft, startCountdown] = useCountdown(false);
  const phone = stores.userStore.user?.loginName ?? '';
  const send = () =>
    withLoading(() => authApi.sendVerifyCode({ mobile: phone })).then(startCountdown, showError);

  return (
    <>
      <Text style={styles.phone}>{t('codeGoesTo', { phone })}</Text>
      <View style={[styles.row, rowStyle]}>
        <SecretTextInput
          type="number"
          style={styles.input}
          placeholder={t('inputSmsCode')}
          maxLength={6}
          value={code}
          onChangeText={onChange}
        />
        <TextLink
          text={secondsLeft ? t('secondsLeft', { seconds: secondsLeft }) : t('getSmsCode')}
          disabled={secondsLeft > 0}
          onPress={send}
        />
      </View>
    </>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    phone: texts(theme).note,
    row: { flexDirection: 'row', alignItems: 'center', height: 56 },
    input: { flex: 1 },
  });
}
