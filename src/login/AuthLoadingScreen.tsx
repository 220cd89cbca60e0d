import { useEffect } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { AppStorage } from '../core/AppStorage';
import { StorageKeys } from '../core/StorageKeys';
import type { ScreenProps } from '../navigation/ScreenProps';
import { LOGIN_ACCOUNT, LOGIN_TYPE_KEY } from './LoginStore';
import { LoginTint } from './page/LoginTint';

/** The login screen of the last login; who comes for the first time gets a code. */
async function chooseRoute() {
  const type = await AppStorage.load({ key: LOGIN_TYPE_KEY });
  if (type !== 'faceID') return type === 'sms' ? 'CodeStack' : 'PwdStack';
  const faceInfo = await AppStorage.load({ key: StorageKeys.FACEID_INFO });
  const account = await AppStorage.load({ key: LOGIN_ACCOUNT });
  return faceInfo[account]?.isAppOpen ? 'FaceIdStack' : 'CodeStack';
}

export function AuthLoadingScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  useEffect(() => {
    chooseRoute()
      .catch(() => 'CodeStack')
      .then((name) => navigation.replace(name));
  }, [navigation]);
  return (
    <View style={styles.page}>
      <StatusBar translucent backgroundColor="transparent" barStyle="dark-content" />
      <LoginTint />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
