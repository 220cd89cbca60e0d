import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { StaffItem } from '../../bill/editor/StaffItem';
import { SearchBar } from '../../components/filter/SearchBar';
import { clickThrottle } from '../../components/form/clickThrottle';
import { useReading } from '../../components/list/useReading';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FuncSettingSwitchItemView } from '../../settings/FuncSettingSwitchItemView';
import { mayHire } from '../mayHire';
import type { StaffRecord } from '../StaffStore';
import { StaffList } from './StaffList';
import { type StaffChoice, StaffSelectionStore } from './StaffSelectionStore';

interface Params extends StaffChoice {
  /** Who is chosen, such as the salesperson. */
  title?: string;
  selectHandler?: (staff: StaffItem) => void;
  /** Offers to start new sales with the last salesperson. */
  showStorage?: boolean;
  fromAuthStaffAddPosition?: boolean;
}

const PRESS_MS = 1000;
const newStaff = { flag: '', rem: '', userName: '', id: '', mobile: '' };

/** Lets the user choose a member of staff. */
export const StaffSelectionScreen = observer(function StaffSelectionScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { title = t('operator'), showStorage, ...choice } = route.params ?? {};
  const [store] = useState(() => new StaffSelectionStore(choice));

  async function load() {
    if (store.isOfChain) Toast.loading();
    try {
      await store.initStaffItems();
    } finally {
      if (store.isOfChain) Toast.dismiss();
    }
  }

  const { read, emptiness } = useReading(load);
  useEffect(() => {
    store.syncStaff().catch(() => undefined);
  }, [store]);

  function finish(staff: StaffItem) {
    choice.selectHandler?.(staff);
    navigation.goBack();
  }

  const finishOnce = useRef(finish);
  finishOnce.current = finish;
  const choose = useMemo(
    () =>
      clickThrottle(({ id, mobile, code, userName }: StaffRecord) => {
        finishOnce.current(new StaffItem({ id, mobile, code, name: userName }));
      }, PRESS_MS),
    [],
  );

  function add() {
    navigation.navigate('StaffEditScreen', {
      mode: 'add',
      item: newStaff,
      store: stores.staffStore,
      chainSelectedShop: choice.chainSelectedShop,
      fromAuthStaffAddPosition: choice.fromAuthStaffAddPosition,
      completeHandler: finish,
    });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('chooseNamed', { name: title })}
        navigationRightItem={mayHire() && !store.isOfChain ? t('add') : undefined}
        onRightClickHandler={add}
        enableBackToHome="ask"
      />
      {showStorage ? (
        <FuncSettingSwitchItemView
          style={styles.switch}
          title={t('rememberLastSel')}
          code="sales_is_record_pre_owner"
        />
      ) : null}
      <SearchBar
        hint={t('searchByNameOrPhone')}
        value={store.searchToken}
        onChangeText={(text) => {
          store.setSearchToken(text);
          if (text && !store.isOfChain) read();
        }}
        onSubmitSearch={read}
      />
      <StaffList
        staffs={store.list}
        keyword={store.searchToken}
        emptiness={emptiness}
        onPress={choose}
      />
    </Page>
  );
});

const styles = StyleSheet.create({
  switch: { marginVertical: 10, paddingLeft: 16, paddingRight: 16 },
});
