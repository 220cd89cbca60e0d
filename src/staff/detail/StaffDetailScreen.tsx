import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { GoodsKZImageView } from '../../components/picture/GoodsKZImageView';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { isBossRecord } from '../../core/rights/isBossRecord';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { getCurrentDuoContextChangeBlocker } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { forgetSession, stopSessionServices } from '../../login/logOut';
import { userLogout } from '../../login/sessionSvc';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { StaffRecord, StaffStore } from '../StaffStore';
import { staffApi } from '../staffApi';
import { CustomDatePicker } from './CustomDatePicker';
import { changePassword, resetPassword } from './passwordDialogs';
import { type SaleItem, StaffDetailStore } from './StaffDetailStore';

interface Params {
  store: StaffStore;
  item: StaffRecord;
}

/** The user gives up his own right to log in, which ends the session. */
function cancelAuth() {
  DuoConfirmAlert.alert('', t('isNeedCancelAuth'), async () => {
    const blocker = getCurrentDuoContextChangeBlocker();
    if (blocker) return AppAlert.alert(t('reminder'), blocker.reason);
    Toast.loading();
    try {
      await staffApi.cancelSelfAuthorization();
    } catch (error) {
      Toast.dismiss();
      return showError(error as Error);
    }
    Toast.success(t('operateSuccess'));
    stopSessionServices();
    userLogout().catch(() => undefined);
    forgetSession();
    navigationRef.navigate('AuthStack');
  });
}

/** Somebody of the staff: who he is, how he logs in, and what he sold. */
export const StaffDetailScreen = observer(function StaffDetailScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { store: staffStore, item } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new StaffDetailStore(staffStore, item.id));
  const staff = store.detailData ?? item;
  const mayEdit =
    PermissionSvc.hasPermission(Features.staff.edit) &&
    staff.mayChange !== false &&
    (stores.userStore.isBoss() || !isBossRecord(staff));

  function edit() {
    const record = staffStore.getStaffInfo(item.id) ?? item;
    navigation.navigate('StaffEditScreen', { mode: 'edit', item: record, store: staffStore });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('staffDetail')}
        navigationRightItem={mayEdit ? t('edit') : undefined}
        onRightClickHandler={edit}
      />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          sections={store.sections}
          estimatedItemSize={80}
          ListHeaderComponent={
            <>
              <Facts store={store} staff={staff} mayEdit={mayEdit} />
              <View style={styles.filter}>
                <Text style={styles.heading}>{t('saleStatistic')}</Text>
                <CustomDatePicker
                  hideTab
                  hideImg
                  defaultKey="lastThirtyDays"
                  style={styles.range}
                  startDate={store.startDate}
                  endDate={store.endDate}
                  changeDateAct={(startDate, endDate) => {
                    if (store.setRange(startDate, endDate)) store.reload().catch(showError);
                  }}
                />
              </View>
            </>
          }
          renderSectionHeader={({ section }) => (
            <Text style={styles.day}>
              {captioned(t('date'), DateUtl.dateText(section.key), ':')}
            </Text>
          )}
          renderItem={({ item: sale }) => <SaleRow item={sale as unknown as SaleItem} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface FactsProps {
  store: StaffDetailStore;
  staff: StaffRecord;
  mayEdit: boolean;
}

const Facts = observer(function Facts({ store, staff, mayEdit }: FactsProps) {
  const isBoss = stores.userStore.isBoss();
  const mayReset = mayEdit && Boolean(staff.code);
  const facts = [
    [t('fullName'), staff.userName],
    [t('phone'), staff.mobile],
    [t('duty'), staff.roleNames],
    [t('belongShop'), staff.vxCaption?.shopId],
    [t('remark'), staff.rem],
    [t('state'), t(staff.flag === 0 ? 'staffLeft' : 'staffWorks')],
  ];
  return (
    <>
      <SeparatorLine height={10} transparent />
      {facts.map(([title, value]) =>
        value ? <FormEditorCell key={title} readOnly title={title} value={value} /> : null,
      )}
      <SeparatorLine height={10} transparent />
      {store.isOwn ? (
        <>
          <ListViewTextArrowCell
            title={t('changePassword')}
            tapHandler={() => changePassword().catch(showError)}
          />
          {isBoss ? null : (
            <ListViewTextArrowCell title={t('giveUpLogin')} tapHandler={cancelAuth} />
          )}
        </>
      ) : null}
      {!store.isOwn && mayReset ? (
        <ListViewTextArrowCell
          title={t('resetPassword')}
          tapHandler={() => resetPassword((password) => store.resetStaffPwd(password))}
        />
      ) : null}
    </>
  );
});

function SaleRow({ item }: { item: SaleItem }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { fileUrl, images, orgPhotos, shopSpuFlag } = item;
  return (
    <View style={styles.sale}>
      <GoodsKZImageView
        name={item.title}
        source={fileUrl}
        urls={images}
        orgPhotos={orgPhotos}
        shopSpuFlag={shopSpuFlag}
        style={styles.picture}
      />
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {item.title}
        </Text>
        <Text style={styles.note}>{captioned(t('dress_code'), item.code, ':')}</Text>
        <Text style={styles.note}>{captioned(t('saleMoney'), item.money, ':')}</Text>
      </View>
      <Text style={styles.count}>{`x${item.num}`}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const side = 62 * ScreenScale.heightScale();
  return StyleSheet.create({
    filter: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      marginTop: 10,
      marginBottom: 1,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    heading: { ...text.value, marginLeft: 21 },
    range: { width: 280, maxWidth: '100%' },
    day: {
      ...text.note,
      paddingHorizontal: 18,
      paddingVertical: 8,
      color: colors.qk_primaryInfoColor,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    sale: {
      flexDirection: 'row',
      gap: 12,
      paddingHorizontal: 18,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: side, height: side, borderRadius: 4 },
    texts: { flex: 1, justifyContent: 'space-between' },
    name: { ...text.name, color: colors.qk_primaryInfoColor },
    note: { ...text.note, color: colors.qk_secondaryInfoColor },
    count: { ...text.body, color: colors.qk_primaryInfoColor },
  });
}
