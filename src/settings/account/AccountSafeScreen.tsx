import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { AppConfig } from '../../core/AppConfig';
import { Base64 } from '../../core/Base64';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { faceIDStoreInstance } from '../../login/biometric/FaceIDStore';
import { PasswordSvc } from '../../login/PasswordSvc';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { askToChange } from '../../staff/detail/passwordDialogs';
import { confirmPassword } from './confirmPassword';
import { resetOwnPassword, setFirstPassword } from './ownPassword';

/** The login of whoever is logged in: his account, his password, his face. */
export const AccountSafeScreen = observer(function AccountSafeScreen({ navigation }: ScreenProps) {
  const [noSetPwd, setNoSetPwd] = useState(false);
  const { userStore, commonStore } = stores;
  const { user } = userStore;
  const { supportLogin, isSupportFaceID, isAppOpen } = faceIDStoreInstance;

  useEffect(() => {
    loadInBackground(async () => setNoSetPwd((await PasswordSvc.isSet()) !== true));
    faceIDStoreInstance.getStorageFaceInfo();
  }, []);

  const [passwordTitle, changePassword] = noSetPwd
    ? (['set_pwd', () => setFirstPassword(() => setNoSetPwd(false))] as const)
    : userStore.isBoss()
      ? (['resetPassword', () => resetOwnPassword().catch(showError)] as const)
      : (['changePassword', () => askToChange()] as const);

  async function changeFaceLogin() {
    if (isAppOpen) {
      await faceIDStoreInstance.handleSaveFaceInfo(false);
      Toast.dismiss(() => Toast.show(t(isSupportFaceID ? 'faceid_close' : 'fingerprint_close')));
      return;
    }
    confirmPassword(async (password) => {
      await faceIDStoreInstance.handleSaveFaceInfo(true, Base64.encode(password));
      Toast.dismiss(() => Toast.show(t(isSupportFaceID ? 'faceid_open' : 'fingerprint_open')));
    });
  }

  const help = `helpCenter?mn=${commonStore.unreadCustomerServiceMessageCount}`;

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('accountSafe')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.rows}>
          <FormEditorCell readOnly title={t('noNumber')} value={user?.partialCode ?? ''} />
          <SeparatorLine />
          <FormEditorCell
            readOnly
            type="phone"
            title={t('authAccount')}
            value={user?.loginName ?? ''}
          />
          <SeparatorLine />
          <FormEditorCell title={t(passwordTitle)} onPress={changePassword} />
          <SeparatorLine />
          {supportLogin ? (
            <>
              <FormSwitchCell
                title={t(isSupportFaceID ? 'face_login' : 'fingerprint_login')}
                value={isAppOpen}
                onValueChange={() => changeFaceLogin().catch(showError)}
              />
              <SeparatorLine />
            </>
          ) : null}
          <FormEditorCell
            title={t('accountLogout')}
            onPress={() => navigation.navigate('LogoutScreen')}
          />
          <SeparatorLine />
          <FormEditorCell
            title={t('myCusService')}
            onPress={() =>
              navigation.navigate('WebScreen', { url: AppConfig.commonWebDocUrl + help })
            }
          />
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  rows: { paddingTop: 10 },
});
