import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { isBossRecord } from '../../core/rights/isBossRecord';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { type AuthorizedShop, type AuthorizedStaff, AuthType } from '../StaffAuthStore';
import { staffApi } from '../staffApi';

const RELOAD_MS = 500;

const withdraw = ({ id, code, isSpecialMode, shopId, unitId }: AuthorizedStaff) =>
  isSpecialMode === 1
    ? staffApi.cancelSpecialAuthStaff({ jsonParam: { staffId: id, authPhone: code } })
    : staffApi.cancelAuthorization({ jsonParam: { staffId: id }, shopId, unitId });

/** Nobody could let him in again. Positions stand with the staff, not with every authorisation. */
function isBoss({ id, roleCodes }: AuthorizedStaff) {
  return isBossRecord({ roleCodes: stores.staffStore.getStaffInfo(id)?.roleCodes ?? roleCodes });
}

/** Who may log in to which shop. */
export const AuthorizationManageScreen = observer(function AuthorizationManageScreen(
  props: ScreenProps,
) {
  const { navigation } = props;
  const { staffAuthStore, staffStore } = stores;
  const { tabItemData, authorizationList, specialAuthData, authMode } = staffAuthStore;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [closed, setClosed] = useState<ReadonlySet<number>>(new Set());
  const reloading = useRef<ReturnType<typeof setTimeout>>(undefined);
  const mayEdit = PermissionSvc.hasPermission(Features.staff.edit);
  const isOfChain = authMode === AuthType.AuthTypeForAssign;
  // Whoever has one shop lets people in there, and needs no other choice.
  const hasChoice = stores.shopManageStore.hasMultipleShop || specialAuthData.staffList?.length;

  const { read, renew, isRefreshing, emptiness } = useReading(() => {
    loadInBackground(staffAuthStore.loadTabItems);
    return Promise.all([
      staffAuthStore.loadAuthorizationList(),
      staffAuthStore.loadSpecialAuthList(),
      staffStore.loadAllStaff(),
    ]);
  });

  useEffect(
    () => () => {
      clearTimeout(reloading.current);
      // Pickers elsewhere offer the shop's own staff.
      stores.staffAuthStore.setAuthMode(AuthType.AuthTypeForBuy);
    },
    [],
  );

  function bind(isSpecialMode = 0, staff?: AuthorizedStaff) {
    navigation.navigate('StaffAuthorizationScreen', {
      isSpecialMode,
      staff: staff && { ...staff, name: staff.userName },
      completeHandler() {
        clearTimeout(reloading.current);
        reloading.current = setTimeout(renew, staff ? 0 : RELOAD_MS);
      },
    });
  }

  function cancel(staff: AuthorizedStaff) {
    DuoConfirmAlert.alert('', `${t('cancelStaffAuth')}?`, async () => {
      try {
        await withLoading(() => withdraw(staff));
        Toast.success(t('operateSuccess'));
        renew();
      } catch (error) {
        showError(error as Error);
      }
    });
  }

  function turn(shopId: number) {
    const next = new Set(closed);
    if (!next.delete(shopId)) next.add(shopId);
    setClosed(next);
  }

  function rowOf(staff: AuthorizedStaff) {
    const mayChange = mayEdit && staff.mayChange !== false;
    return (
      <StaffRow
        key={`${staff.id} ${staff.shopId}`}
        staff={staff}
        onCancel={mayChange && !isBoss(staff) ? () => cancel(staff) : undefined}
        onPress={mayChange && staff.isSpecialMode === 1 ? () => bind(1, staff) : undefined}
      />
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('loginAuthorization')} />
      <DuoContentSafeAreaView>
        {tabItemData.length > 1 ? (
          <TabsView
            items={tabItemData}
            activeItemIndex={isOfChain ? 1 : 0}
            onTabItemClick={(_index, { key }) => {
              staffAuthStore.setAuthMode(key);
              read();
            }}
          />
        ) : null}
        <ScrollView refreshControl={<PullToRefresh refreshing={isRefreshing} onRefresh={read} />}>
          {isOfChain ? (
            <View style={styles.tip}>
              <IconFont name="ic_tips" size={12} color={colors.qk_tertiaryInfoColor} />
              <Text style={styles.tipText}>{t('assignAuthTip')}</Text>
            </View>
          ) : hasChoice ? (
            <>
              <BindRow title={t('specialAuth')} onBind={mayEdit ? () => bind(1) : undefined} />
              {specialAuthData.staffList?.map(rowOf)}
            </>
          ) : null}
          <BindRow
            title={t(hasChoice ? 'ordinaryAuth' : 'staff')}
            onBind={mayEdit ? () => bind() : undefined}
            taskStepKey="employeeAuthBind"
          />
          {authorizationList.length ? null : emptiness}
          {authorizationList.map((shop) => (
            <ShopSection
              key={shop.id}
              shop={shop}
              isOpen={!closed.has(shop.id)}
              onPress={() => turn(shop.id)}
            >
              {shop.staffs?.map(rowOf)}
            </ShopSection>
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface BindRowProps {
  title: string;
  onBind?: () => void;
  taskStepKey?: ShownStep;
}

function BindRow({ title, onBind, taskStepKey }: BindRowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bindRow}>
      <Text style={styles.heading}>{title}</Text>
      {onBind ? (
        <NewbieTaskWrapper taskStepKey={taskStepKey}>
          <Touchable hitSlop={8} style={styles.bind} accessibilityRole="button" onPress={onBind}>
            <Text style={styles.bindText}>{t('bindAuth')}</Text>
            <IconFont {...IconConfigs.bind} color={colors.qk_primaryColor} />
          </Touchable>
        </NewbieTaskWrapper>
      ) : null}
    </View>
  );
}

interface SectionProps {
  shop: AuthorizedShop;
  isOpen: boolean;
  onPress: () => void;
  children: ReactNode;
}

function ShopSection({ shop, isOpen, onPress, children }: SectionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <TouchableOpacity
        style={styles.section}
        accessibilityRole="button"
        aria-expanded={isOpen}
        onPress={onPress}
      >
        <IconFont name={isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'} size={9} color="#8C8C8C" />
        <Text style={styles.shopName}>{shop.name}</Text>
        <Text style={styles.note}>{captioned(t('authedNumber'), shop.staffs?.length ?? 0)}</Text>
      </TouchableOpacity>
      {isOpen ? children : null}
    </>
  );
}

interface RowProps {
  staff: AuthorizedStaff;
  onCancel?: () => void;
  onPress?: () => void;
}

function StaffRow({ staff, onCancel, onPress }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.staff}>
      <TouchableOpacity style={styles.person} disabled={!onPress} onPress={onPress}>
        <Text style={styles.name}>
          {staff.userName}
          <Text style={styles.authorized}>{`  ${t('hadAuth')}`}</Text>
        </Text>
        {staff.code ? (
          <Text style={styles.note}>{`${t('authAccount')}: ${staff.code}`}</Text>
        ) : null}
      </TouchableOpacity>
      {onCancel ? (
        <Touchable
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={`${t('cancelAuth')} ${staff.userName}`}
          onPress={onCancel}
        >
          <Text style={styles.cancel}>{t('cancelAuth')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: colors.qk_primaryBorderColor,
  };
  const row = {
    ...line,
    flexDirection: 'row' as const,
    alignItems: 'center' as const,
    paddingHorizontal: 16,
    backgroundColor: colors.qk_secondaryBackgroundColor,
  };
  return StyleSheet.create({
    tip: { flexDirection: 'row', alignItems: 'center', gap: 6, padding: 12 },
    tipText: { ...text.body, flex: 1, color: colors.qk_primaryInfoColor },
    bindRow: { ...row, height: 44, marginTop: 10 },
    heading: { ...text.value, flex: 1 },
    bind: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    bindText: { ...text.body, color: colors.qk_primaryColor },
    section: { ...row, height: 44, marginTop: 8, gap: 10 },
    shopName: { ...text.value, flex: 1 },
    staff: { ...row, minHeight: 60, paddingLeft: 34, paddingVertical: 8 },
    person: { flex: 1, gap: 4 },
    name: { ...text.amount, color: colors.qk_primaryInfoColor },
    authorized: { ...text.note, color: colors.qk_greenColor },
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
    cancel: {
      ...text.note,
      paddingHorizontal: 8,
      paddingVertical: 4,
      borderRadius: 4,
      borderWidth: 1,
      color: colors.qk_secondaryInfoColor,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
  });
}
