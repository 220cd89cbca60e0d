import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { documents } from '../documents';
import { DocumentScreen } from './DocumentScreen';

interface Params {
  /** 1 for the service agreement, otherwise the privacy policy. */
  type?: number;
  backHandler?: () => void;
}

export function ServiceAgreementScreen({ navigation, route }: ScreenProps<Params>) {
  const { type, backHandler } = route.params;
  const isAgreement = type === 1;
  return (
    <DocumentScreen
      navigation={navigation}
      title={t(isAgreement ? 'proxyTitle' : 'privacyTitle')}
      url={isAgreement ? documents.serviceAgreement : documents.privacyPolicy}
      backHandler={backHandler}
    />
  );
}
