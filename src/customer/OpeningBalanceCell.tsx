import { useState } from 'react';
import { FormEditorCell, type FormEditorCellProps } from '../components/form/FormEditorCell';
import { FormRadioCell } from '../components/form/FormRadioCell';
import { t } from '../core/texts/i18n';

interface Props extends Pick<FormEditorCellProps, 'title' | 'fault' | 'placeholder'> {
  /** Below 0 where somebody owes it: a customer the shop, or the shop a supplier. */
  value: string;
  isSupplier?: boolean;
  onValueChange: (text: string) => void;
}

const signed = (text: string, isOwed: boolean) => {
  const size = text.replace('-', '');
  return isOwed && Number(size) ? `-${size}` : size;
};

/** What stands between the shop and somebody at the beginning: an amount, and beside it whose it is. */
export function OpeningBalanceCell({ value, isSupplier, onValueChange, ...row }: Props) {
  // Most lists that a shop brings along are of debts.
  const [wasOwed, setIsOwed] = useState(true);
  const isOwed = Number(value) ? Number(value) < 0 : wasOwed;
  const options = [
    { key: 1, title: t(isSupplier ? 'openingOwedToSupplier' : 'openingOwedByCustomer') },
    { key: 0, title: t(isSupplier ? 'paidAhead' : 'openingOfCustomer') },
  ];
  return (
    <>
      <FormEditorCell
        {...row}
        type="num"
        value={value.replace('-', '')}
        negativeEnable={false}
        onValueChange={(text) => onValueChange(signed(text, isOwed))}
      />
      <FormRadioCell
        title=""
        options={options}
        selectedItem={Number(isOwed)}
        onValueChanged={(key) => {
          setIsOwed(key === 1);
          if (Number(value)) onValueChange(signed(value, key === 1));
        }}
      />
    </>
  );
}
