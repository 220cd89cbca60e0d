import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { FormFooter } from '../../components/form/FormFooter';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AddressBookView } from '../../staff/contacts/AddressBookView';
import type { ContactItem } from '../../staff/contacts/contactSections';
import type { TargetType } from '../TargetType';
import { AddressBookImportStore } from './AddressBookImportStore';

interface Params {
  /** What they become. */
  type: TargetType;
  onSaveCb?: () => void;
}

/** Takes over many of the people whom the shopkeeper has in his phone. */
export const AddressBookImportScreen = observer(function AddressBookImportScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { type, onSaveCb } = route.params;
  const [store] = useState(() => new AddressBookImportStore(type));
  const { chosen, tried } = store;

  useEffect(() => {
    store.loadKnown().catch(showError);
  }, [store]);

  const noteOf = useCallback(
    (person: ContactItem) => (store.isKnown(person) ? t('contactIsKnown') : undefined),
    [store],
  );

  async function takeOver() {
    const { taken, left, reasons } = await withLoading(() => store.takeOver());
    if (taken) onSaveCb?.();
    if (left) return AppAlert.alert(t('contactsTaken', { taken, left }), reasons.join('\n'));
    Toast.show(t('saveSuccess'));
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('addressBookImport')} />
      <DuoContentSafeAreaView>
        <AddressBookView
          type="multiple"
          selectedHandler={(people) => store.choose(people)}
          noteOf={noteOf}
        />
        <FormFooter
          title={
            tried === undefined
              ? t('takeContactsOver', { num: chosen.length })
              : `${tried + 1} / ${chosen.length}`
          }
          disabled={!chosen.length}
          onPress={() => takeOver().catch(showError)}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
