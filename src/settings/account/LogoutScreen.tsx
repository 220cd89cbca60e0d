import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { authApi } from '../../login/authApi';
import { isLeavingForbidden } from '../../login/logOut';
import { TextLink } from '../../login/page/TextLink';
import { useCountdown } from '../../login/page/useCountdown';
import { SectionedNoticeView } from '../about/SectionedNoticeView';
import { closeAccount } from './closeAccount';

const notice = () => [
  {
    title: t('closeAccountWarning'),
    subContent: [
      { subTitle: t('closeAccountLogin'), subDetail: t('closeAccountLoginDetail') },
      { subTitle: t('closeAccountShops'), subDetail: t('closeAccountShopsDetail') },
      { subTitle: t('closeAccountRecords'), subDetail: t('closeAccountRecordsDetail') },
    ],
  },
];

/** Ends the user's account for good. */
export const LogoutScreen = observer(function LogoutScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [code, setCode] = useState('');
  const [secondsLeft, startCountdown] = useCountdown(false);
  const phone = stores.userStore.user?.loginName ?? '';

  const sendCode = () =>
    withLoading(() => authApi.sendVerifyCode({ mobile: phone })).then(startCountdown, showError);

  function handleConfirm() {
    if (isLeavingForbidden()) return;
    DuoConfirmAlert.alert(t('accountLogout'), t('closeAccountQuestion'), async () => {
      Toast.loading();
      try {
        await closeAccount(code.trim());
        Toast.success(t('accountClosed'), 2);
      } catch (error) {
        Toast.dismiss();
        showError(error);
      }
    });
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('accountLogout')} />
      <DuoContentSafeAreaView style={styles.page}>
        <KeyboardAwareScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.content}
        >
          <SectionedNoticeView content={notice()} />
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
          <ConfirmButton
            style={styles.confirm}
            text={t('closeAccountForGood')}
            disabled={!code.trim()}
            onClick={handleConfirm}
          />
        </KeyboardAwareScrollView>
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    content: { width: '100%', maxWidth: 640, alignSelf: 'center', padding: 20 },
    phone: text.note,
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      height: 56,
      marginTop: 8,
      paddingHorizontal: 16,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    input: { flex: 1 },
    confirm: { marginTop: 24 },
  });
}
