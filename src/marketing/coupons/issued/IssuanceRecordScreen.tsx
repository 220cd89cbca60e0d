import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterType } from '../../../components/filter/FilterType';
import { SearchBar } from '../../../components/filter/SearchBar';
import { SlideFilterComponent } from '../../../components/filter/SlideFilterComponent';
import type { SlideFilterItem } from '../../../components/filter/SlideFilterItem';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { Touchable } from '../../../components/form/Touchable';
import { UseGuideView } from '../../../components/guide/UseGuideView';
import { Tick } from '../../../components/icons/Tick';
import { PagedList } from '../../../components/list/PagedList';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { Features } from '../../../core/Features';
import { type TextKey, t } from '../../../core/i18n';
import { PermissionSvc } from '../../../core/PermissionSvc';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponStatus, type IssuedCoupon } from '../held/HeldCoupon';
import { IssuanceRecordItem } from './IssuanceRecordItem';
import { IssuanceRecordStore } from './IssuanceRecordStore';

const STATES: [flag: number, title: TextKey][] = [
  [CouponStatus.Unused, 'unused'],
  [CouponStatus.Used, 'used'],
  [CouponStatus.Overdued, 'overdued'],
  [CouponStatus.Cancellated, 'cancellated'],
];

const filterItems = () =>
  [
    { key: 'date', title: t('couponReceived'), filterType: FilterType.DateType, showExt: true },
    {
      ...{ key: 'flags', title: t('state'), filterType: FilterType.MutilSelectType },
      datas: STATES.map(([flag, title]) => ({ key: String(flag), title: t(title) })),
    },
  ] as SlideFilterItem[];

/** Everybody who got a coupon, piece by piece; what can still be used can be taken back. */
export const IssuanceRecordScreen = observer(function IssuanceRecordScreen(
  props: ScreenProps<{ couponId: number }>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new IssuanceRecordStore(route.params.couponId));
  const [filters] = useState(filterItems);
  const panel = useRef<SlideFilterComponent>(null);
  const mayCancel = PermissionSvc.hasPermission(Features.customer.deleteCoupon);
  const { isBatchSeleting, isAllSelectedView, selectedNum } = store;
  const reload = () => store.reload().catch(showError);

  function search(text: string) {
    store.setSearchToken(text);
    reload();
  }

  function setBatch(isOn: boolean) {
    store.setBatch(isOn);
    reload();
  }

  async function cancel(message: string, deed: () => Promise<unknown>) {
    const question = { message, confirmBtnTxt: t('continue'), showCancelBtn: true };
    if (!(await asyncConfirmAlert(question))) return false;
    try {
      await withLoading(deed);
    } catch (error) {
      showError(error);
      return false;
    }
    Toast.success(t('cancleSuccess'));
    return true;
  }

  async function cancelOne(item: IssuedCoupon) {
    if (await cancel(t('isSureCancelCoupons'), () => store.cancel(item))) reload();
  }

  async function cancelSelected() {
    if (!selectedNum) return Toast.show(t('leastSelOneCoupon'));
    const message = t('isSureCancelSeveral', { count: selectedNum });
    if (await cancel(message, () => store.cancelSelected())) setBatch(false);
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('issuanceRecords')}
        navigationRightItem={
          mayCancel ? t(isBatchSeleting ? 'cancel' : 'batchCancellation') : undefined
        }
        onRightClickHandler={() => setBatch(!isBatchSeleting)}
      />
      <DuoContentSafeAreaView style={styles.page}>
        {mayCancel && !isBatchSeleting ? (
          <UseGuideView title={t('swipeLeftToVoidCoupon')} storageKey="issuanceRecords" />
        ) : null}
        <View style={styles.search}>
          <SearchBar
            style={styles.field}
            hint={t('searchCusByNameOrPhone')}
            onChangeText={(text) => !text && store.searchToken && search('')}
            onSubmitSearch={search}
          />
          <Touchable
            style={styles.filter}
            accessibilityRole="button"
            onPress={() => panel.current?.show()}
          >
            <Text style={styles.link}>{t('filter')}</Text>
          </Touchable>
        </View>
        <View style={styles.page}>
          <PagedList
            store={store}
            ItemSeparatorComponent={undefined}
            extraData={isBatchSeleting}
            emptyText={t('noMoreCouponsInfo')}
            renderItem={({ item }) => (
              <IssuanceRecordItem
                store={store}
                item={item}
                deleteCouponPermission={mayCancel}
                onCancel={() => cancelOne(item)}
              />
            )}
          />
        </View>
        {isBatchSeleting ? (
          <View style={styles.bar}>
            <Touchable
              style={styles.all}
              hitSlop={10}
              accessibilityRole="checkbox"
              aria-checked={isAllSelectedView}
              onPress={() => store.handleSelection(!isAllSelectedView)}
            >
              <Tick isOn={isAllSelectedView} />
              <Text style={styles.text}>{t('selAllPage')}</Text>
            </Touchable>
            <Text style={styles.text}>
              {t('alreadySel')} <Text style={styles.number}>{selectedNum}</Text>
            </Text>
            <ConfirmButton
              style={styles.confirm}
              text={t('cancellation')}
              onClick={cancelSelected}
            />
          </View>
        ) : null}
      </DuoContentSafeAreaView>
      <SlideFilterComponent
        ref={panel}
        navigation={navigation}
        dataSource={filters}
        onValueChanged={(values) => {
          store.setFilter(values);
          reload();
        }}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
    filter: { height: 44, justifyContent: 'center', paddingRight: 16 },
    link: text.link,
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingLeft: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 6, marginRight: 'auto' },
    text: text.body,
    number: { color: colors.qk_primaryColor },
    confirm: { width: 120, height: 50, borderRadius: 0 },
  });
}
