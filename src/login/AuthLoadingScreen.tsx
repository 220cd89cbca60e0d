import { useEffect } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { AppStorage } from '../core/AppStorage';
import { StorageKeys } from '../core/StorageKeys';
import type { ScreenProps } from '../navigation/ScreenProps';
import { LOGIN_ACCOUNT, LOGIN_TYPE_KEY } from './LoginStore';
import { LoginTint } from './page/LoginTint';

const FIRST_LOGIN = { name: 'CodeStack', account: undefined };

/** The login screen of the last login, with its account; who comes for the first time gets a code. */
async function chooseRoute() {
  const type = await AppStorage.load({ key: LOGIN_TYPE_KEY });
  const account = await AppStorage.load<string>({ key: LOGIN_ACCOUNT });
  if (type !== 'faceID') return { name: type === 'sms' ? 'CodeStack' : 'PwdStack', account };
  const faceInfo = await AppStorage.load<Record<string, { isAppOpen?: boolean }>>({
    key: StorageKeys.FACEID_INFO,
  });
  return { name: faceInfo[account]?.isAppOpen ? 'FaceIdStack' : 'CodeStack', account };
}

export function AuthLoadingScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  useEffect(() => {
    chooseRoute()
      .catch(() => FIRST_LOGIN)
      .then(({ name, account }) => navigation.replace(name, { account }));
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
