import { askAboutEntry } from '../../components/form/endEditing';
import { AppAlert } from '../../components/popup/AppAlert';
import { t } from '../../core/texts/i18n';
import type { ReturnRefusal } from './BillDetailEditorStore';

/** Lets the user go on only where the shop allows it. */
export const confirmReturn = ({ message, flag }: ReturnRefusal) =>
  askAboutEntry(
    () =>
      new Promise<boolean>((resolve) => {
        const buttons = [{ text: t('cancel'), onPress: () => resolve(false) }];
        if (flag) buttons.push({ text: t('continue'), onPress: () => resolve(true) });
        AppAlert.alert(t('hint'), message, buttons, { onSuppressed: () => resolve(false) });
      }),
  );
