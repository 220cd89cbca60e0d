import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { type TextKey, t } from '../../core/texts/i18n';
import type { EPaymentStore } from './EPaymentStore';

interface Props {
  store: EPaymentStore;
  infoType: Parameters<EPaymentStore['setAuthValue']>[1];
  title: TextKey;
  type?: 'phone';
}

/** What was read from a photo, or is typed where that failed. */
export const StepField = observer(function StepField(props: Props) {
  const { store, infoType, title, type } = props;
  return (
    <FormEditorCell
      title={t(title)}
      type={type}
      value={store.subMchData[infoType] ?? ''}
      placeholder={t('pleaseInput')}
      showSeparator
      onValueChange={(text) => store.setAuthValue(text, infoType)}
    />
  );
});
