import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';

/** What somebody has paid too much goes back, or stays on his balance; he may also go back to the payment. */
export function askWhereMoneyGoes(message: string, giveBack: string) {
  return new Promise<'given' | 'kept' | undefined>((resolve) => {
    const cancel = () => resolve(undefined);
    const buttons = [
      { text: giveBack, onPress: () => resolve('given') },
      { text: t('keepOnBalance'), onPress: () => resolve('kept') },
      { text: t('cancel'), onPress: cancel },
    ];
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed: cancel });
  });
}
