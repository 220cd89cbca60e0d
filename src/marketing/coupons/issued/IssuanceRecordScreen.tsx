import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FilterType } from '../../../components/filter/FilterType';
import { OpenFilterButton } from '../../../components/filter/OpenFilterButton';
import { SearchBar } from '../../../components/filter/SearchBar';
import { SlideFilterComponent } from '../../../components/filter/SlideFilterComponent';
import type { SlideFilterItem } from '../../../components/filter/SlideFilterItem';
import { UseGuideView } from '../../../components/guide/UseGuideView';
import { PagedList } from '../../../components/list/PagedList';
import { TickedBar } from '../../../components/list/TickedBar';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponStatus, type IssuedCoupon } from '../held/HeldCoupon';
import { IssuanceRecordItem } from './IssuanceRecordItem';
import { IssuanceRecordStore } from './IssuanceRecordStore';

const STATES: [flag: number, title: TextKey][] = [
  [CouponStatus.Unused, 'unused'],
  [CouponStatus.Used, 'used'],
  [CouponStatus.Overdue, 'overdue'],
  [CouponStatus.Cancelled, 'invalidated'],
];

const filterItems = () =>
  [
    { key: 'date', title: t('couponReceived'), filterType: FilterType.DateType, showExt: true },
    {
      key: 'flags',
      title: t('state'),
      filterType: FilterType.MultiSelectType,
      options: STATES.map(([flag, title]) => ({ key: String(flag), title: t(title) })),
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
  const { isBatchSelecting } = store;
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
    Toast.success(t('cancelSuccess'));
    return true;
  }

  async function cancelOne(item: IssuedCoupon) {
    if (await cancel(t('isSureCancelCoupons'), () => store.cancel(item))) reload();
  }

  async function cancelSelected() {
    const count = store.ticked.count(store.dataSource, store.total);
    if (!count) return Toast.show(t('leastSelOneCoupon'));
    const message = t('isSureCancelSeveral', { count });
    if (await cancel(message, () => store.cancelSelected())) setBatch(false);
  }

  const renderIssued = ({ item }: { item: IssuedCoupon }) => (
    <IssuanceRecordItem
      store={store}
      item={item}
      deleteCouponPermission={mayCancel}
      onCancel={() => cancelOne(item)}
    />
  );

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('issuanceRecords')}
        navigationRightItem={
          mayCancel ? t(isBatchSelecting ? 'cancel' : 'batchCancellation') : undefined
        }
        onRightClickHandler={() => setBatch(!isBatchSelecting)}
      />
      <DuoContentSafeAreaView>
        {mayCancel && !isBatchSelecting ? (
          <UseGuideView
            title={t('swipeLeftToVoidCoupon')}
            storageKey="issuanceRecords"
            rowCount={store.dataSource.length}
          />
        ) : null}
        <View style={styles.search}>
          <SearchBar
            style={styles.field}
            hint={t('searchCusByNameOrPhone')}
            onSubmitSearch={search}
          />
          <OpenFilterButton isFiltered={store.isFiltered} onPress={() => panel.current?.show()} />
        </View>
        <PagedList
          store={store}
          ItemSeparatorComponent={undefined}
          extraData={isBatchSelecting}
          emptyText={t('noMoreCouponsInfo')}
          renderItem={renderIssued}
        />
        {isBatchSelecting ? (
          <TickedBar
            ticked={store.ticked}
            rows={store.dataSource}
            all="matching"
            allText={t('selAllPage')}
            total={store.total}
            action={t('cancellation')}
            onPress={cancelSelected}
            renderItem={renderIssued}
          />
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
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
  });
}
