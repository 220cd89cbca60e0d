import { FormEditorCell, type FormEditorCellProps } from './FormEditorCell';

interface Props extends Omit<FormEditorCellProps, 'type'> {
  type?: string;
  /** Types numbers whatever the type says. */
  isNumeric?: boolean;
}

/** The input row of settings: a view of the screen's own may stand at its right end. */
export function FormEditorBaseCell({ isNumeric, ...props }: Props) {
  return <FormEditorCell {...props} keyboardType={isNumeric ? 'numeric' : props.keyboardType} />;
}
