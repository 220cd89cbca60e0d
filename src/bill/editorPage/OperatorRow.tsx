/*
 * Shows the operator in a form cell and opens the staff selection when it is pressed. Without the
 * right to choose, the cell gets no handler and only shows the name.
 */
import { observer } from 'mobx-react-lite';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { mayChooseOperator } from '../../core/rights/mayChooseOperator';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { StaffItem } from '../editor/StaffItem';

interface Props extends Pick<ScreenProps, 'navigation'> {
  name?: string;
  /**
   * Decides which right is asked for; left out, the bill counts as new.
   */
  isSaved?: boolean;
  /** Whoever takes money says who took it. */
  isPayment?: boolean;
  onSelect: (staff: StaffItem) => void;
}

/** Who makes the bill, to be chosen by whoever may. */
export const OperatorRow = observer(function OperatorRow(props: Props) {
  const { navigation, name, isSaved = false, isPayment, onSelect } = props;
  const title = t('operator');
  // The selection screen gets `onSelect` itself as a parameter, so the chosen person goes straight
  // to the caller.
  const choose = () =>
    navigation.navigate('StaffSelectionScreen', { title, selectHandler: onSelect });
  return (
    <FormEditorBaseCell1
      title={title}
      value={name}
      placeholder={t('selectionStaff')}
      showSeparator
      onPress={isPayment || mayChooseOperator(isSaved) ? choose : undefined}
    />
  );
});
