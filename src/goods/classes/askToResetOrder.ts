import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';

/** True when the user gives an order up that isn't saved. */
export const askToResetOrder = () =>
  userAlert({ message: t('isResetSort'), confirmBtnTxt: t('reset') }).then(
    () => true,
    () => false,
  );
