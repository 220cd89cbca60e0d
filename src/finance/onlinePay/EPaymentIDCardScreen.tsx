import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { DatePicker } from '../../components/picker/DatePicker';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AuthImageType, AuthInfoType, AuthSaveType, type EPaymentStore } from './EPaymentStore';
import { StepField } from './StepField';
import { StepPage } from './StepPage';
import { StepPhotos } from './StepPhotos';

const DAY = 'YYYYMMDD';

/** The owner's identity card: read from its photos, corrected by hand. */
export const EPaymentIDCardScreen = observer(function EPaymentIDCardScreen({
  navigation,
  route,
}: ScreenProps<{ store: EPaymentStore }>) {
  const { store } = route.params;
  const { ownerIdCardValid: last } = store.subMchData;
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
      <DatePicker
        title={t('IDCardValid')}
        value={last ? dayjs(last, DAY).toDate() : undefined}
        minDate={new Date()}
        onOk={(date) => store.setAuthValue(dayjs(date).format(DAY), AuthInfoType.VALID)}
      >
        <ValidRow value={last ? dayjs(last, DAY).format('YYYY-MM-DD') : ''} />
      </DatePicker>
    </StepPage>
  );
});

const ValidRow = (props: { value: string; onPress?: () => void }) => (
  <FormEditorCell {...props} title={t('IDCardValid')} placeholder={t('pleaseSelect')} />
);
