/*
 * Shows the bank step of the application: a photo of the card, and its number and bank name to
 * check or type. The values live in the shared EPaymentStore, where uploading the photo starts a
 * reading that fills both fields or sets bankError. As an observer the screen follows these
 * changes, and StepPage gets the error as its fault.
 */
import { observer } from 'mobx-react-lite';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AuthImageType, AuthInfoType, AuthSaveType, type EPaymentStore } from './EPaymentStore';
import { StepField } from './StepField';
import { StepPage } from './StepPage';
import { StepPhotos } from './StepPhotos';

/** The card to which the collected money goes. */
export const EPaymentBankScreen = observer(function EPaymentBankScreen({
  navigation,
  route,
}: ScreenProps<{ store: EPaymentStore }>) {
  const { store } = route.params;
  return (
    <StepPage
      navigation={navigation}
      store={store}
      step={AuthSaveType.BANK}
      fault={store.bankError && t(store.bankError)}
    >
      <StepPhotos store={store} photos={[{ type: AuthImageType.BANK_CARD, title: 'bankCard' }]} />
      <StepField store={store} infoType={AuthInfoType.BANK_CARD_NUM} title="bankAccountNo" />
      <StepField store={store} infoType={AuthInfoType.BANK_NAME} title="bankName" />
    </StepPage>
  );
});
