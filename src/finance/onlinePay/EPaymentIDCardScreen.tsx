/*
 * Shows the identity step of the application: both sides of the card, and the name, number and
 * last valid day read from them. In the shared EPaymentStore the reading starts once both photos
 * are there; it fills the three fields or sets idError, which StepPage gets as its fault. The last
 * day is edited as YYYYMMDD, the same form in which the store enters and compares it.
 */
import { observer } from 'mobx-react-lite';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AuthImageType, AuthInfoType, AuthSaveType, type EPaymentStore } from './EPaymentStore';
import { StepField } from './StepField';
import { StepPage } from './StepPage';
import { StepPhotos } from './StepPhotos';
import { ValidityFields } from './ValidityFields';

/** The owner's identity card: read from its photos, corrected by hand. */
export const EPaymentIDCardScreen = observer(function EPaymentIDCardScreen({
  navigation,
  route,
}: ScreenProps<{ store: EPaymentStore }>) {
  const { store } = route.params;
  return (
    <StepPage
      navigation={navigation}
      store={store}
      step={AuthSaveType.ID}
      fault={store.idError && t(store.idError)}
    >
      <StepPhotos
        store={store}
        photos={[
          { type: AuthImageType.IDCARD_PEOPLE, title: 'cardFront' },
          { type: AuthImageType.IDCARD_EMBLEM, title: 'cardBack' },
        ]}
      />
      <StepField store={store} infoType={AuthInfoType.NAME} title="ownerName" />
      <StepField store={store} infoType={AuthInfoType.ID_CARD_NUM} title="IDCardNo" />
      <ValidityFields
        title={t('IDCardValid')}
        value={store.subMchData.ownerIdCardValid}
        format="YYYYMMDD"
        onChange={(value) => store.setAuthValue(value, AuthInfoType.VALID)}
      />
    </StepPage>
  );
});
