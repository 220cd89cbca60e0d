import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { authApi } from '../authApi';
import { isLeavingForbidden } from '../logOut';
import { TextLink } from '../page/TextLink';
import { useCountdown } from '../page/useCountdown';
import type { IndustryItem } from './IndustrySelectionStore';

/** The change of the industry clears the shop: a code on the user's phone confirms it. */
export function IndustrySelectionCheckScreen({ route }: ScreenProps<{ option: IndustryItem }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [code, setCode] = useState('');
  const [secondsLeft, startCountdown] = useCountdown(false);
  const { option } = route.params;
  const phone = stores.userStore.user?.loginName ?? '';

  async function sendCode() {
    Toast.loading();
    try {
      await authApi.sendVerifyCode({ mobile: phone });
      startCountdown();
      Toast.dismiss();
    } catch (error) {
      Toast.dismiss();
      showError(error);
    }
  }

  function handleConfirm() {
    if (isLeavingForbidden()) return;
    stores.industrySelectionStore.confirmChangedIndustry(code.trim(), option, () =>
      navigationRef.navigate('AuthStack'),
    );
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('changeIndustry')} />
      <View style={styles.band}>
        <Text style={styles.tip}>{t('changeIndustryWarning', { name: option.name })}</Text>
      </View>
      <View style={styles.column}>
        <View style={styles.form}>
          <Text style={styles.phone}>{t('codeGoesTo', { phone })}</Text>
          <View style={styles.row}>
            <SecretTextInput
              type="number"
              style={styles.input}
              placeholder={t('inputSmsCode')}
              maxLength={6}
              value={code}
              onChangeText={setCode}
            />
            <TextLink
              text={secondsLeft ? t('secondsLeft', { seconds: secondsLeft }) : t('getSmsCode')}
              disabled={secondsLeft > 0}
              onPress={sendCode}
            />
          </View>
        </View>
        <ConfirmButton
          style={styles.confirm}
          text={t('confirmChangeIndustry')}
          disabled={!code.trim()}
          onClick={handleConfirm}
        />
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    band: {
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    tip: { ...text.note, lineHeight: 20, color: colors.qk_orangeColor },
    column: { width: '100%', maxWidth: 640, alignSelf: 'center' },
    form: {
      marginTop: 12,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    phone: { ...text.note, marginTop: 14 },
    row: { flexDirection: 'row', alignItems: 'center', height: 56 },
    input: { flex: 1 },
    confirm: { height: 38, borderRadius: 19, marginHorizontal: 12, marginTop: 25 },
  });
}
