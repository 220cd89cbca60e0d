import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { StaffItem } from '../bill/editor/StaffItem';
import { SearchBar } from '../components/filter/SearchBar';
import { FormSwitchCell } from '../components/form/FormSwitchCell';
import { ListViewTextArrowCell } from '../components/form/ListViewTextArrowCell';
import { PagedList } from '../components/list/PagedList';
import { SeparatorLine } from '../components/list/SeparatorLine';
import { PersonRow } from '../components/picker/PersonRow';
import { asyncConfirmAlert } from '../components/popup/asyncConfirmAlert';
import { AppConfig } from '../core/AppConfig';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { DuoContentSafeAreaView } from '../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { Page } from '../duo/Page';
import type { ScreenProps } from '../navigation/ScreenProps';
import { mayHire } from './mayHire';
import { StaffManageStore } from './StaffManageStore';
import type { StaffStore } from './StaffStore';

interface Params {
  store: StaffStore;
}

const newStaff = { flag: '', rem: '', userName: '', id: '', mobile: '' };

/** Some units keep attendance on a web page. */
function openAttendance(navigation: ScreenProps['navigation']) {
  if (stores.commonStore.attendanceVersion !== 'h5') navigation.navigate('AttendanceMainScreen');
  else navigation.navigate('WebScreen', { url: `${AppConfig.commonWebDocUrl}attendance` });
}

/** Who works here, in which position and shop. */
export const StaffManageScreen = observer(function StaffManageScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { store: staffStore } = route.params;
  const [store] = useState(() => new StaffManageStore(staffStore));

  /** Nobody can log in by being on the list. */
  async function offerLogin(person: StaffItem) {
    const isWanted = await asyncConfirmAlert({
      message: t('cantLogInYet', { name: person.name }),
      confirmBtnTxt: t('bindAuth'),
      cancelBtnTxt: t('later'),
      showCancelBtn: true,
    });
    if (isWanted) navigation.navigate('StaffAuthorizationScreen', { person });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('staffManage')}
        navigationRightItem={mayHire() ? t('add') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('StaffEditScreen', {
            mode: 'add',
            item: newStaff,
            store: staffStore,
            completeHandler: offerLogin,
          })
        }
      />
      <DuoContentSafeAreaView>
        <SearchBar
          hint={t('searchByNameOrPhone')}
          value={store.searchToken}
          onChangeText={(text) => store.setSearchToken(text)}
        />
        <FormSwitchCell
          title={t('showStopStaff')}
          value={store.showStopped}
          onValueChange={(isShown) => store.setShowStopped(isShown)}
        />
        <ListViewTextArrowCell
          title={t('attendance')}
          tapHandler={() => openAttendance(navigation)}
        />
        <SeparatorLine height={10} transparent />
        <PagedList
          store={store}
          estimatedItemSize={60}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => (
            <PersonRow
              name={item.userName}
              description={[
                item.roleNames === item.userName ? '' : item.roleNames,
                item.mobile,
                item.vxCaption?.shopId,
                item.flag === 1 ? '' : t('staffLeft'),
              ]
                .filter(Boolean)
                .join('  ')}
              keyword={store.searchToken}
              onPress={() => navigation.navigate('StaffDetailScreen', { store: staffStore, item })}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
