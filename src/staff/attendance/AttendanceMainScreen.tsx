import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNewDay } from '../../components/filter/useNewDay';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { DatePicker } from '../../components/picker/DatePicker';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { KZMessageType } from '../../message/KZMessageType';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { AuthorisedShop } from '../shops/ShopManageStore';
import { AttendanceInfoRow } from './AttendanceInfoRow';
import { AttendanceStatisticsStore, getCheckTime } from './attendanceStores';
import { attendanceSvc } from './attendanceSvc';
import { editRules } from './editRules';
import { ShareQrCodeView } from './ShareQrCodeView';

/** Who came to work on a day, and when everybody went. */
export const AttendanceMainScreen = observer(function AttendanceMainScreen(props: ScreenProps) {
  const { navigation } = props;
  const [store] = useState(() => new AttendanceStatisticsStore());
  const mayEdit = PermissionSvc.hasPermission(Features.staff.edit);
  /** Of all shops each row has to say its own. */
  const ofAll = (shop: string) => (store.currentShop ? [] : [shop]);
  const shopId = store.currentShop?.id ?? stores.commonStore.shopId;
  const shopName = store.currentShop?.name ?? stores.userStore.user?.shopName;

  const day = DateUtl.dateStr(store.date);
  useNewDay({ start: day, end: day }, () => store.updateDate(shopNow()).catch(() => undefined));

  // Somebody has signed in.
  useEffect(() => {
    const reload = () => store.reload().catch(() => undefined);
    const observing = pushMessageCenter.addObserver(
      reload,
      KZMessageType.KZMessageQuilloIndexUpdate,
    );
    return () => pushMessageCenter.removeObserver(observing);
  }, [store]);

  async function showCode() {
    try {
      const { data } = await withLoading(() => attendanceSvc.code({ shopId }));
      ShareQrCodeView.show(data.val, data.name);
    } catch (error) {
      showError(error as Error);
    }
  }

  function chooseShop() {
    navigation.navigate('ShopChooseScreen', {
      canChooseAll: true,
      selectHandler: (shop?: AuthorisedShop) => store.updateShop(shop).catch(showError),
    });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('attendance')}
        navigationRightItem={mayEdit ? t('attendanceCode') : undefined}
        onRightClickHandler={showCode}
      />
      <DuoContentSafeAreaView>
        <DatePicker
          value={store.date}
          maxDate={shopNow()}
          onOk={(date) => store.updateDate(date).catch(showError)}
        >
          <DateRow day={day} />
        </DatePicker>
        <SeparatorLine />
        <ListViewTextArrowCell
          title={t('chooseShop')}
          value={store.currentShop?.name ?? t('allShops')}
          tapHandler={chooseShop}
        />
        <SeparatorLine />
        <ListViewTextArrowCell
          title={t('attendancePeople')}
          tapHandler={() =>
            navigation.navigate('StaffAttendanceListScreen', {
              shopId,
              shopName: store.currentShop?.name,
              onChanged: () => store.reload(),
            })
          }
        />
        {mayEdit ? (
          <>
            <SeparatorLine />
            <ListViewTextArrowCell
              title={t('attendanceRules')}
              tapHandler={() => editRules(shopId, shopName)}
            />
          </>
        ) : null}
        <View style={styles.table}>
          <AttendanceInfoRow
            menu
            titles={[t('fullName'), ...ofAll(t('shop')), t('clockIn'), t('clockOut')]}
          />
          <PagedList
            store={store}
            estimatedItemSize={44}
            renderItem={({ item }) => (
              <AttendanceInfoRow
                note={
                  item.phoneOf?.length
                    ? t('signedInWithPhoneOf', { names: listed(item.phoneOf) })
                    : undefined
                }
                titles={[
                  item.nickName,
                  ...ofAll(item.shopName),
                  getCheckTime(item.inTime, 'in'),
                  getCheckTime(item.outTime, 'out'),
                ]}
                eventColumns={[0]}
                onNavStaffStatisticsDetail={() =>
                  navigation.navigate('StaffAttendanceStatisticsScreen', {
                    id: item.id,
                    name: item.nickName,
                  })
                }
              />
            )}
          />
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const DateRow = ({ day, onPress }: { day: string; onPress?: () => void }) => (
  <ListViewTextArrowCell title={t('date')} value={DateUtl.dateText(day)} tapHandler={onPress} />
);

const styles = StyleSheet.create({
  table: { flex: 1, marginTop: 10, marginHorizontal: 10 },
});
