import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import { contacts } from '../../platform/contacts';

/** Whether the address book may be read; who says no learns where to change it. */
export async function getContactsPermissions(): Promise<boolean> {
  if (!contacts.isAvailable) {
    AppAlert.alert(t('contactsNotAvailable'));
    return false;
  }
  try {
    const isGranted = await contacts.askPermission();
    if (!isGranted) AppAlert.alert(t('pleaseAllowContacts'));
    return isGranted;
  } catch (error) {
    showError(error as Error);
    return false;
  }
}
