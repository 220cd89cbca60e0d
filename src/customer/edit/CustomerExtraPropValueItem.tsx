import { FormEditorCell } from '../../components/form/FormEditorCell';
import { fieldHint } from '../../core/texts/punctuation';
import { type CustomerProperty, isBuiltInProperty } from '../file/customerProperties';
import type { FieldValue } from './CustomerEditStore';

interface Props {
  item: CustomerProperty;
  value?: FieldValue;
  maxLength?: number;
  onChange: (value: FieldValue) => void;
}

/** A size of somebody, or something else that the shop notes of its customers. */
export function CustomerExtraPropValueItem(props: Props) {
  const { item, value, maxLength = 50, onChange } = props;
  const { key, name, unitName } = item;
  const isNumber = isBuiltInProperty(key);
  // A size that nobody took is 0 on the server.
  const shown = isNumber && !Number(value) ? '' : String(value ?? '');
  return (
    <FormEditorCell
      title={name}
      valSubfix={unitName}
      placeholder={fieldHint(name)}
      value={shown}
      type={isNumber ? 'num' : undefined}
      negativeEnable={false}
      maxLength={maxLength}
      onValueChange={(text) => {
        // A field that was only looked at changes nothing.
        if (text !== shown) onChange(isNumber ? Number(text) : text);
      }}
    />
  );
}
