import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { SearchBar } from '../../components/filter/SearchBar';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { PersonRow } from '../../components/picker/PersonRow';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Customer } from '../CustomerApiSvc';
import { LabelCandidatesStore, LabelEvents } from './CustomerLabelStore';

/** Gives a label to customers who don't carry it yet. */
export function CustomerLabelAddCustomerScreen(props: ScreenProps<{ labelId: number }>) {
  const { navigation, route } = props;
  const [store] = useState(() => new LabelCandidatesStore(route.params.labelId));

  function search(text: string) {
    store.searchToken = text.trim();
    store.reload().catch(showError);
  }

  async function save() {
    if (!store.ticked.size) return Toast.show(t('selectCustomer'));
    try {
      await withLoading(() => store.editLabelOnSave());
      Toast.success(t('saveSuccess'));
      EventBus.emit(LabelEvents.editLabelChooseCustomerSave);
      navigation.goBack();
    } catch (error) {
      showError(error as Error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('selCus')} />
      <DuoContentSafeAreaView>
        <SearchBar
          hint={t('searchByNameAndTel')}
          historyKey="CustomerLabelAddCustomerScrenn"
          onChangeText={search}
        />
        <PagedList
          store={store}
          estimatedItemSize={64}
          emptyText={t('noCusInfo')}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => <Candidate store={store} customer={item} />}
        />
        <Footer store={store} onConfirm={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

const Candidate = observer(function Candidate(props: {
  store: LabelCandidatesStore;
  customer: Customer;
}) {
  const { store, customer } = props;
  return (
    <PersonRow
      name={customer.userName}
      description={customer.mobile ?? HIDDEN}
      keyword={store.searchToken}
      isChecked={store.ticked.has(customer)}
      onPress={() => store.ticked.toggle(customer)}
    />
  );
});

const Footer = observer(function Footer(props: {
  store: LabelCandidatesStore;
  onConfirm: () => void;
}) {
  const { store, onConfirm } = props;
  return (
    <TickedBar
      ticked={store.ticked}
      rows={store.dataSource}
      list={store}
      action={t('confirm')}
      onPress={onConfirm}
      renderItem={({ item }) => <Candidate store={store} customer={item} />}
    />
  );
});
