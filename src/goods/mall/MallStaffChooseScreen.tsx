import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { FormFooter } from '../../components/form/FormFooter';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { RefreshState } from '../../components/list/RefreshState';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { UnreadView } from '../../components/list/UnreadView';
import { PersonRow } from '../../components/picker/PersonRow';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { MallStaff, OperatorStore } from './OperatorStore';

/** Lets staff serve the online mall. */
export const MallStaffChooseScreen = observer(function MallStaffChooseScreen({
  navigation,
  route,
}: ScreenProps<{ store: OperatorStore }>) {
  const { store } = route.params;
  useEffect(() => {
    store.loadAllStaff();
  }, [store]);

  async function save() {
    await store.saveStaff();
    if (!store.ids) navigation.goBack();
  }

  const retry = () => store.loadAllStaff();
  const emptiness = store.failure ? (
    <UnreadView error={store.failure} onRetry={retry} />
  ) : (
    EmptyView
  );
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseNamed', { name: t('staff') })} />
      <DuoContentSafeAreaView>
        <RefreshableList
          data={store.validStaffList}
          extraData={store.ids}
          estimatedItemSize={60}
          keyExtractor={({ id }: MallStaff) => String(id)}
          refreshState={store.refreshing ? RefreshState.HeaderRefreshing : RefreshState.Idle}
          onHeaderRefresh={retry}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={emptiness}
          renderItem={({ item, index }: { item: MallStaff; index: number }) => (
            <StaffRow item={item} index={index} store={store} />
          )}
        />
        <FormFooter text={t('confirm')} disabled={!store.ids} onClick={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  item: MallStaff;
  index: number;
  store: OperatorStore;
}

const StaffRow = observer(function StaffRow({ item, index, store }: RowProps) {
  return (
    <PersonRow
      name={item.name}
      description={item.mobile}
      isChecked={item.checked}
      onPress={() => store.setItemCheckStatus({ index, item })}
    />
  );
});
