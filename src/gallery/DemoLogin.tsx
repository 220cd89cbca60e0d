/*
 * Puts a login form in front of a gallery entry and renders the entry only once the login has gone
 * through. What is typed lives in local state; a successful login fills the user store and the
 * common store, and only then flips the flag that swaps the form for the entry. A failure at any
 * step shows the error and leaves the form with its values.
 */
import { runInAction } from 'mobx';
import { type ComponentType, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../components/form/ConfirmButton';
import { SecretTextInput } from '../components/form/SecretTextInput';
import { showError } from '../components/popup/showError';
import { useTheme } from '../components/theme/ThemeKit';
import { CommonSvc } from '../core/CommonSvc';
import { stores } from '../core/stores';
import { fetchUnitID, loginWithPwd } from '../login/sessionSvc';

/** For entries that show the server's data: asks for a login of the demonstration shop first. */
export function DemoLogin({ children: Entry }: { children: ComponentType }) {
  const { colors } = useTheme();
  const [account, setAccount] = useState('13800000001');
  const [password, setPassword] = useState('');
  const [isLoggedIn, setIsLoggedIn] = useState(false);

  // The requests run one after another because the login itself needs the unit id that the first
  // one returns.
  async function logIn() {
    try {
      const unitId = await fetchUnitID(account);
      const { data } = await loginWithPwd(account, password, unitId, true);
      await stores.userStore.saveUser(data);
      const pictures = await CommonSvc.imageServer();
      // Code after an await runs outside any action, so both fields are set in one runInAction and
      // observers see them change together.
      runInAction(() => {
        stores.commonStore.unitId = unitId;
        stores.commonStore.docURL = pictures.data.val;
      });
      // Comes last, so the entry's first render already finds the user, unitId and docURL in the
      // stores.
      setIsLoggedIn(true);
    } catch (error) {
      showError(error);
    }
  }

  if (isLoggedIn) return <Entry />;
  const box = [styles.input, { backgroundColor: colors.qk_secondaryBackgroundColor }];
  return (
    <View style={styles.page}>
      <Text style={{ color: colors.qk_secondaryInfoColor }}>登录示例店铺后查看</Text>
      <SecretTextInput
        type="phone"
        style={box}
        placeholder="手机号"
        value={account}
        onChangeText={setAccount}
      />
      <SecretTextInput
        secret
        style={box}
        placeholder="密码"
        secretValue={password}
        onChangeText={setPassword}
        onSubmitEditing={logIn}
      />
      <ConfirmButton text="登录" disabled={!password} onClick={logIn} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { padding: 24, gap: 16, width: '100%', maxWidth: 420, alignSelf: 'center' },
  input: { paddingHorizontal: 16, borderRadius: 12 },
});
