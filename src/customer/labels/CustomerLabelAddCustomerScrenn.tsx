import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SearchBar } from '../../components/filter/SearchBar';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { PagedList } from '../../components/list/PagedList';
import { PersonRow } from '../../components/picker/PersonRow';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/EventBus';
import { t } from '../../core/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Customer } from '../CustomerApiSvc';
import { LabelCandidatesStore, LabelEvents } from './CustomerLabelStore';

/** Gives a label to customers who don't carry it yet. */
export function CustomerLabelAddCustomerScrenn(props: ScreenProps<{ labelId: number }>) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new LabelCandidatesStore(route.params.labelId));

  function search(text: string) {
    store.searchToken = text.trim();
    store.reload().catch(showError);
  }

  async function save() {
    if (!store.selectedMap.size) return Toast.show(t('selectCustomer'));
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
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('selCus')} />
      <DuoContentSafeAreaView style={styles.page}>
        <SearchBar
          hint={t('searchByNameAndTel')}
          historyKey="CustomerLabelAddCustomerScrenn"
          onChangeText={search}
        />
        <View style={styles.page}>
          <PagedList
            store={store}
            estimatedItemSize={64}
            emptyText={t('noCusInfo')}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item }) => <Candidate store={store} customer={item} />}
          />
        </View>
        <Footer store={store} onConfirm={save} />
      </DuoContentSafeAreaView>
    </View>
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
      description={customer.mobile ?? '***'}
      keyword={store.searchToken}
      isChecked={store.selectedMap.has(String(customer.id))}
      onPress={() => store.toggle(customer)}
    />
  );
});

const Footer = observer(function Footer(props: {
  store: LabelCandidatesStore;
  onConfirm: () => void;
}) {
  const { store, onConfirm } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { selectedIsOpen, selectedMap } = store;
  return (
    <View style={[styles.footer, { paddingBottom: 8 + bottom }]}>
      <Touchable
        hitSlop={10}
        style={styles.all}
        accessibilityRole="checkbox"
        aria-checked={selectedIsOpen}
        onPress={() => store.selectedCusAll()}
      >
        <Tick isOn={selectedIsOpen} />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </Touchable>
      <Text style={styles.text}>{`${t('alreadySel')}: ${selectedMap.size}`}</Text>
      <ConfirmButton style={styles.confirm} text={t('confirm')} onClick={onConfirm} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    footer: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 16,
      paddingTop: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
    text: texts(theme).body,
    confirm: { width: 113 },
  });
}
