import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { isLeavingForbidden } from '../../login/logOut';
import { OwnCodeField } from '../../login/page/OwnCodeField';
import { SectionedNoticeView } from '../about/SectionedNoticeView';
import { closeAccount } from './closeAccount';
import { confirmPassword } from './confirmPassword';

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
export function LogoutScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [code, setCode] = useState('');

  // An account that the shop issued has none.
  const hasPhone = Validators.isAnyPhone(stores.userStore.user?.loginName ?? '');

  async function close() {
    await closeAccount(code.trim());
    Toast.success(t('accountClosed'));
  }

  async function closeByCode() {
    Toast.loading();
    try {
      await close();
    } catch (error) {
      Toast.dismiss();
      showError(error);
    }
  }

  function handleConfirm() {
    if (isLeavingForbidden()) return;
    DuoConfirmAlert.alert(t('accountLogout'), t('closeAccountQuestion'), () =>
      hasPhone ? closeByCode() : confirmPassword(close),
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('accountLogout')} />
      <DuoContentSafeAreaView>
        <KeyboardAwareScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.content}
        >
          <SectionedNoticeView content={notice()} />
          {hasPhone ? <OwnCodeField code={code} onChange={setCode} rowStyle={styles.code} /> : null}
          <ConfirmButton
            style={styles.confirm}
            text={t('closeAccountForGood')}
            disabled={hasPhone && !code.trim()}
            onClick={handleConfirm}
          />
        </KeyboardAwareScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    content: { width: '100%', maxWidth: 640, alignSelf: 'center', padding: 20 },
    code: {
      marginTop: 8,
      paddingHorizontal: 16,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    confirm: { marginTop: 24 },
  });
}
