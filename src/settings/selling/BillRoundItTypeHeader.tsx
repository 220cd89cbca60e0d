import { FormRadioCell } from '../../components/form/FormRadioCell';
import { t } from '../../core/texts/i18n';
import { RoundType } from './BillRoundItStore';

interface Props {
  value: RoundType;
  onValueChanged: (type: RoundType) => void;
  disable?: boolean;
}

export function BillRoundItTypeHeader({ value, onValueChanged, disable }: Props) {
  return (
    <FormRadioCell
      title={t('type')}
      textBack
      disable={disable}
      selectedItem={value}
      options={[
        { key: RoundType.Price, title: t('unitPrice') },
        { key: RoundType.Details, title: t('subtotal') },
        { key: RoundType.All, title: t('total') },
      ]}
      onValueChanged={onValueChanged}
    />
  );
}
