import { FormEditorBaseCell1, type FormRowProps } from '../../components/form/FormEditorBaseCell1';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { StaffItem } from '../editor/StaffItem';

interface Props extends Pick<ScreenProps, 'navigation'>, Pick<FormRowProps, 'itemStyle'> {
  name?: string;
  /** Nobody else can be chosen. */
  isFixed?: boolean;
  onSelect: (staff: StaffItem) => void;
}

/** Who makes the bill. */
export function OperatorRow({ navigation, name, isFixed, onSelect, itemStyle }: Props) {
  const title = t('operator');
  const choose = () =>
    navigation.navigate('StaffSelectionScreen', { title, selectHandler: onSelect });
  return (
    <FormEditorBaseCell1
      title={title}
      value={name}
      placeholder={t('selectionStaff')}
      itemStyle={itemStyle}
      showSeparator
      onPress={isFixed ? undefined : choose}
    />
  );
}
