import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { formatPhoneNumber } from './formatPhoneNumber';
import type { LoginStore } from './LoginStore';
import { CODE_LENGTH, CodeBoxes } from './page/CodeBoxes';
import { LoginPage } from './page/LoginPage';
import { TextLink } from './page/TextLink';
import { useCountdown } from './page/useCountdown';
import { useLoginFlow } from './useLoginFlow';

interface Params {
  store: LoginStore;
  /** The user has agreed to end the session on another device. */
  force: boolean;
}

/** Takes the code that was sent and logs in with it. */
export const EnterVerifyCodeScreen = observer(function EnterVerifyCodeScreen(
  props: ScreenProps<Params>,
) {
  const { store, force } = props.route.params;
  const flow = useLoginFlow(props, () => store);
  const [secondsLeft, restart] = useCountdown(true);
  const input = useRef<TextInput>(null);

  useEffect(() => {
    flow.onFailureRead = () => input.current?.focus();
  }, [flow]);

  function handleChange(code: string) {
    store.setVerifyCode(code);
    if (code.length === CODE_LENGTH) flow.logIn(force);
  }

  const handleResend = () =>
    flow.perform(async (isForced) => {
      await store.sendVerifyCode(isForced);
      restart();
    }, force);

  const phone = formatPhoneNumber(store.loginName);
  return (
    <LoginPage
      navigation={props.navigation}
      title={t('inputSmsCode')}
      subtitle={store.codeNote ? `${phone}\n${store.codeNote}` : t('smsCodeSentTo', { phone })}
    >
      <CodeBoxes ref={input} value={store.verifyCode} onChange={handleChange} />
      <TextLink
        text={secondsLeft ? t('resendAfter', { seconds: secondsLeft }) : t('getSmsCodeAgain')}
        disabled={secondsLeft > 0}
        onPress={handleResend}
      />
    </LoginPage>
  );
});
