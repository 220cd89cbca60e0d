import { useEffect, useRef } from 'react';
import { t } from '../../core/texts/i18n';
import { WebScreen } from '../../message/web/WebScreen';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Params {
  url: string;
  /** Nobody waits for the signature any more. */
  callback: () => void;
}

/** The bank's own page, on which the contract is signed. */
export function BankSignScreen({ navigation, route }: ScreenProps<Params>) {
  const { url, callback } = route.params;
  const leave = useRef(callback);
  useEffect(() => () => leave.current(), []);
  return (
    <WebScreen
      navigation={navigation}
      route={{ ...route, params: { url, title: t('signBankCard') } }}
    />
  );
}
