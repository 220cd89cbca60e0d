/*
 * Edits further fields and the properties of a customer without saving them. A store of its own
 * starts from the edits the row already holds, reads the customer's details and gathers what is
 * typed. Each change is copied back into the row, whose page sends it later. Leaving ends the
 * editing first, so the last field is still copied.
 */
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormScroll } from '../../components/form/FormScroll';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerEditRow } from '../edit/CustomerEditRow';
import type { CustomerEdits } from '../edit/CustomerEditStore';
import { CustomerEditStore } from '../edit/CustomerEditStore';
import { CustomerPropertyRows } from '../edit/CustomerPropertyRows';
import { chooseField } from '../edit/chooseField';
import type { ConfigItem } from './ConfigItem';

interface Params {
  custId?: number;
  /** The row of the customer's page, which keeps and saves what is changed here. */
  row: ConfigItem;
}

/**
 * Keys of the store's rows that are shown here; its other rows are left out.
 */
const FIELDS = ['staffId', 'referrerId'];

/** What else is noted of a customer, for the page that shows only the most important. */
export const CustomerMoreScreen = observer(function CustomerMoreScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { custId, row } = route.params;
  // Made once, so a new render keeps the edits. A row nobody has changed holds an empty text,
  // which counts as no edits; coming back a second time finds the earlier ones.
  const [store] = useState(
    () => new CustomerEditStore(custId, (row.paramValue || undefined) as CustomerEdits | undefined),
  );

  const { unread } = useReading(() => store.loadCustDetails());
  // The value found at the start isn't copied. That matters because row.set marks the row as
  // touched, and touched rows are sent for an existing customer.
  useEffect(
    () =>
      reaction(
        () => store.typed,
        (typed) => row.set(store.typedText, typed),
      ),
    [store, row],
  );

  // Nothing is saved here, and nobody is asked: the last field counts too.
  useEffect(() => navigation.addListener('beforeRemove', endEditing), [navigation]);

  // The fields wait for the store to be ready; until then the state of the reading stands in their
  // place.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('more')} />
      {store.isReady ? (
        <DuoContentSafeAreaView>
          <FormScroll>
            <SeparatorLine height={10} transparent />
            {store.dataSource
              .filter(({ key }) => FIELDS.includes(key))
              .map((item) => (
                <CustomerEditRow
                  key={item.key}
                  store={store}
                  item={item}
                  onChoose={() => chooseField(item, store, navigation)}
                  onType={() => undefined}
                />
              ))}
            <CustomerPropertyRows store={store} />
          </FormScroll>
          <CustomKeyboardToolbar />
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});
