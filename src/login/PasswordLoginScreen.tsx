import { observer } from 'mobx-react-lite';
import { ConfirmButton } from '../components/form/ConfirmButton';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { formStyles } from './formStyles';
import { LoginStore } from './LoginStore';
import { AgreementCheck } from './page/AgreementCheck';
import { InputItem } from './page/InputItem';
import { LoginPage } from './page/LoginPage';
import { OtherLogins } from './page/OtherLogins';
import { TextLink } from './page/TextLink';
import { useLoginFlow } from './useLoginFlow';

interface Params {
  account?: string;
  isShowOneKeyLogin?: boolean;
}

export const PasswordLoginScreen = observer(function PasswordLoginScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const flow = useLoginFlow(props, () => {
    const store = new LoginStore('pwd');
    store.setAccount(route.params?.account ?? '');
    return store;
  });
  const { store } = flow;
  const handleLogin = () => store.enableLogin && flow.logIn();

  return (
    <LoginPage
      navigation={navigation}
      title={t('loginByPassword')}
      subtitle={t('loginByPasswordTip')}
      footer={<OtherLogins flow={flow} />}
    >
      <InputItem
        autoComplete="username"
        iconConfig={{ name: 'ic_user' }}
        hint={t('inputAccount')}
        value={store.account}
        onChangeText={(text) => store.setAccount(text)}
        onSubmitEditing={handleLogin}
      />
      <InputItem
        secureTextEntry
        autoComplete="current-password"
        iconConfig={{ name: 'ic_lock' }}
        hint={t('inputPassword')}
        value={store.password}
        onChangeText={(text) => store.setPassword(text)}
        onSubmitEditing={handleLogin}
      />
      <AgreementCheck flow={flow} />
      <ConfirmButton
        style={formStyles.button}
        text={t('logIn')}
        disabled={!store.enableLogin}
        onClick={handleLogin}
      />
      <TextLink
        text={t('loginByCode')}
        onPress={() => navigation.navigate('CodeStack', { account: store.account })}
      />
    </LoginPage>
  );
});
