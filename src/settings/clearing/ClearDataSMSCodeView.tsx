import { useCallback, useContext, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { CODE_LENGTH, CodeBoxes } from '../../login/page/CodeBoxes';
import { TextLink } from '../../login/page/TextLink';
import { useCountdown } from '../../login/page/useCountdown';
import { ruleSetApi } from '../ruleSetApi';
import { ClearingCard } from './ClearingCard';

interface Props {
  onCode: (code: string) => void;
}

/** Sends the boss a code, and asks for it. */
export const ClearDataSMSCodeView = {
  show: (props: Props) => PopupHost.show(<CodeView {...props} />, { maskClosable: false }),
};

function CodeView({ onCode }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [code, setCode] = useState('');
  const [sent, setSent] = useState('');
  const [secondsLeft, startCountdown] = useCountdown(false);
  const start = useRef(startCountdown);
  start.current = startCountdown;

  const sendCode = useCallback(async () => {
    try {
      const { data } = await ruleSetApi.sendVerifyCodeToBoss();
      setSent(data.note ?? t('codeSentTo', { mobile: data.val }));
      start.current();
    } catch (error) {
      showError(error);
    }
  }, []);
  useEffect(() => {
    sendCode();
  }, [sendCode]);

  async function handleConfirm() {
    await popup.close();
    onCode(code);
  }

  return (
    <ClearingCard
      title={t('inputSmsCode')}
      canConfirm={code.length === CODE_LENGTH}
      onConfirm={handleConfirm}
    >
      <View style={styles.line}>
        <Text style={styles.phone}>{sent}</Text>
        <TextLink
          text={secondsLeft ? t('secondsLeft', { seconds: secondsLeft }) : t('getSmsCode')}
          disabled={secondsLeft > 0}
          onPress={sendCode}
        />
      </View>
      <CodeBoxes value={code} onChange={setCode} />
    </ClearingCard>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 8,
      marginTop: 14,
      marginBottom: -16,
    },
    phone: { ...texts(theme).note, flexShrink: 1 },
  });
}
