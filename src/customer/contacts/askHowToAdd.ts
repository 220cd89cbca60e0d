import { ActionSheet } from '../../components/popup/ActionSheet';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { contacts } from '../../platform/contacts';
import { getContactsPermissions } from '../../staff/contacts/getContactsPermissions';
import { TargetType } from '../TargetType';

interface Ways {
  type: TargetType;
  addOne: () => void;
  onSaveCb?: () => void;
}

/** A new customer or supplier; a phone also takes over many from its address book. */
export function askHowToAdd(
  navigation: ScreenProps<unknown>['navigation'],
  { type, addOne, onSaveCb }: Ways,
) {
  if (!contacts.isAvailable) return addOne();
  const options = [
    t(type === TargetType.customer ? 'addCustomer' : 'addSupplier'),
    t('addressBookImport'),
  ];
  ActionSheet.showActionSheetWithOptions({ options }, async (index) => {
    if (!index) return addOne();
    if (!(await getContactsPermissions())) return;
    navigation.navigate('AddressBookImportScreen', { type, onSaveCb });
  });
}
