import { t } from '../../core/i18n';
import { KeyboardDoneBar } from '../../platform/KeyboardDoneBar';
import { useTheme } from '../theme/ThemeKit';
import { FormEditorCell, type FormEditorCellProps } from './FormEditorCell';

const doneBarId = 'uniqueID';

/** The input row of settings: a view of the screen's own may stand at its right end. */
export function FormEditorBaseCell(props: FormEditorCellProps) {
  const { colors } = useTheme();
  return (
    <>
      <FormEditorCell inputAccessoryViewID={doneBarId} {...props} />
      <KeyboardDoneBar
        id={doneBarId}
        title={t('done')}
        backgroundColor={colors.qk_secondaryBackgroundColor}
        buttonColor={colors.qk_primaryColor}
        titleColor={colors.qk_depthBgInfoColor}
      />
    </>
  );
}
