import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { IconFont } from '../../components/icons/IconFont';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppStorage } from '../../core/AppStorage';
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type BiometricError, biometrics } from '../../platform/biometrics';
import { interactions } from '../../platform/interactions';
import { formatPhoneNumber } from '../formatPhoneNumber';
import { formStyles } from '../formStyles';
import { LOGIN_ACCOUNT, LoginStore } from '../LoginStore';
import { LoginTypes } from '../LoginTypes';
import { LoginPage } from '../page/LoginPage';
import { OtherLogins } from '../page/OtherLogins';
import { useLoginFlow } from '../useLoginFlow';
import { faceIDStoreInstance } from './FaceIDStore';

interface Params {
  /** What was typed on the screen that led here. */
  account?: string;
  fromStack?: string;
}

/** Logs in whose account was typed, or who logged in last, once the device has recognised the person. */
export const BiometricLoginScreen = observer(function BiometricLoginScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { account: typedAccount, fromStack } = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  const flow = useLoginFlow(props, () => new LoginStore('faceID'));
  const [isGetFaceId, setIsGetFaceId] = useState(true);
  const { store } = flow;
  const { isSupportFaceID } = faceIDStoreInstance;
  const kind = isSupportFaceID ? LoginTypes.FACE_ID : LoginTypes.FINGER;
  const text = (face: TextKey, finger: TextKey) => t(isSupportFaceID ? face : finger);

  async function loadAccount() {
    const account =
      typedAccount || (await AppStorage.load<string>({ key: LOGIN_ACCOUNT }).catch(() => ''));
    store.setAccount(account);
    await faceIDStoreInstance.getStorageFaceInfo(account);
  }

  async function onLoginWithFaceID() {
    await loadAccount();
    if (faceIDStoreInstance.isAppOpen) await doAuth();
    else remind();
  }

  function remind() {
    const goBack = () => {
      if (!fromStack) return;
      const { isShowOneKeyLogin } = store;
      const params = { account: typedAccount, isShowOneKeyLogin };
      interactions.after(() => navigation.navigate(fromStack, params));
    };
    AppAlert.alert(t('reminder'), text('faceid_open_tip', 'fingerprint_open_tip'), [
      { text: t('confirm'), onPress: goBack },
    ]);
  }

  async function doAuth() {
    try {
      await biometrics.authWithBiometric({ promptMessage: t('logIn') });
    } catch (error) {
      setIsGetFaceId(false);
      faceIDStoreInstance.getSysFaceIDState().catch(() => undefined);
      if ((error as BiometricError).code !== 'NOT_AVAILABLE') return;
      const tip = faceIDStoreInstance.isNeedSysAppOpen
        ? text('faceid_app_sys_tip', 'fingerprint_app_sys_tip')
        : text('faceid_lock_tip', 'fingerprint_lock_tip');
      Toast.show(tip, 3);
      return;
    }
    setIsGetFaceId(true);
    track('UA_LOGIN_WITH_FACEID', { path1: '面容ID登录成功' });
    flow.logIn();
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: each time somebody comes: the screen may have stayed open beneath
  useEffect(() => {
    if (fromStack) onLoginWithFaceID();
    else loadAccount();
  }, [route.params]);

  return (
    <LoginPage
      navigation={navigation}
      title={text('loginWithFace', 'loginWithFingerprint')}
      subtitle={formatPhoneNumber(store.account)}
      footer={<OtherLogins flow={flow} onAccount={() => navigation.navigate('CodeStack')} />}
    >
      <TouchableOpacity
        style={styles.sign}
        accessibilityRole="button"
        accessibilityLabel={t(kind.title)}
        onPress={onLoginWithFaceID}
      >
        <IconFont name={kind.icon.name} size={56} color={styles.tip.color} />
        <Text style={styles.tip}>
          {isGetFaceId ? text('lookAtDevice', 'touchSensor') : t('notRecognised')}
        </Text>
      </TouchableOpacity>
      <ConfirmButton
        style={formStyles.button}
        text={t('logIn')}
        disabled={flow.isBusy}
        onClick={onLoginWithFaceID}
      />
    </LoginPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  return StyleSheet.create({
    sign: { alignItems: 'center', marginTop: 32, gap: 16 },
    tip: { ...roles.body, textAlign: 'center', color: colors.qk_primaryColor },
  });
}
