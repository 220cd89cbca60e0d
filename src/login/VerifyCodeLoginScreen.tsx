import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ConfirmButton } from '../components/form/ConfirmButton';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { backPress } from '../platform/backPress';
import { leaveApplication } from '../platform/leaveApplication';
import { formatPhoneNumber } from './formatPhoneNumber';
import { formStyles } from './formStyles';
import { LoginStore } from './LoginStore';
import { AgreementCheck } from './page/AgreementCheck';
import { InputItem } from './page/InputItem';
import { LoginPage } from './page/LoginPage';
import { OtherLogins } from './page/OtherLogins';
import { TextLink } from './page/TextLink';
import { useLoginFlow } from './useLoginFlow';

/** Sends a code to the user's phone. */
export const VerifyCodeLoginScreen = observer(function VerifyCodeLoginScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const flow = useLoginFlow(props, () => new LoginStore());
  const { store } = flow;

  useEffect(
    () => backPress.subscribe(() => navigation.isFocused() && leaveApplication()),
    [navigation],
  );

  useEffect(() => {
    if (route.params?.account) store.setAccount(route.params.account);
  }, [store, route.params?.account]);

  const handleSend = () =>
    flow.perform(async (force) => {
      await store.sendVerifyCode(force);
      navigation.navigate('EnterVerifyCodeScreen', { store, force });
    });

  return (
    <LoginPage
      navigation={navigation}
      title={t('loginByCode')}
      subtitle={t('loginByCodeTip')}
      footer={<OtherLogins flow={flow} />}
    >
      <InputItem
        type="phone"
        autoComplete="tel"
        iconConfig={{ name: 'ic_phone' }}
        hint={t('inputPhoneNumber')}
        value={formatPhoneNumber(store.account)}
        onChangeText={(text) => store.setAccount(text)}
        onSubmitEditing={() => store.enableSendVerifyCode && handleSend()}
      />
      <AgreementCheck flow={flow} />
      <ConfirmButton
        style={formStyles.button}
        text={t('getSmsCode')}
        disabled={!store.enableSendVerifyCode}
        onClick={handleSend}
      />
      <TextLink
        text={t('loginByPassword')}
        onPress={() => {
          const { loginName: account, isShowOneKeyLogin } = store;
          navigation.navigate('PwdStack', { account, isShowOneKeyLogin });
        }}
      />
    </LoginPage>
  );
});
