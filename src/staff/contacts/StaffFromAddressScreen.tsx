import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AddressBookView } from './AddressBookView';
import type { ContactItem } from './contactSections';

interface Params {
  result: (chosen: ContactItem[]) => void;
}

/** Takes a name and a number from the phone's address book. */
export function StaffFromAddressScreen({ navigation, route }: ScreenProps<Params>) {
  function choose(chosen: ContactItem[]) {
    route.params.result(chosen);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('addressBookImport')} />
      <DuoContentSafeAreaView>
        <AddressBookView selectedHandler={choose} />
      </DuoContentSafeAreaView>
    </Page>
  );
}
