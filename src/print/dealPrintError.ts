import { AppAlert } from '../components/popup/AppAlert';
import { t } from '../core/i18n';

/** Tells why nothing is printed. */
export async function dealPrintError({ message }: Error) {
  AppAlert.alert(t('reminder'), message);
}
