import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Touchable } from '../components/form/Touchable';
import { IconFont } from '../components/icons/IconFont';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { useLayout } from '../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { DateUtl } from '../core/numbers/DateUtl';
import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { HIDDEN } from '../core/texts/hidden';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { PullToRefresh } from '../platform/PullToRefresh';
import { CellIcon } from './cards/CellIcon';
import { chooseDays } from './cards/chooseDays';
import { DateShowView } from './cards/DateShowView';
import { HomeNotice } from './cards/HomeNotice';
import { IndexCommonCell } from './cards/IndexCommonCell';
import { IndexSaleGoodsCell } from './cards/IndexSaleGoodsCell';
import { NoticeWarningShowView } from './cards/NoticeWarningShowView';
import { OnlinePayNotice } from './cards/OnlinePayNotice';
import { createHomeActions, maySeeGoods } from './createHomeActions';
import { NewbieTaskCard } from './newbie/NewbieTaskCard';
import { useTaskScroll } from './newbie/useTaskScroll';
import { useHomeNotices } from './notices/useHomeNotices';
import { QuickFuncCard } from './quick/QuickFuncCard';
import { QuickFuncEntryCore } from './quick/QuickFuncEntryCore';
import { useHomeFigures } from './useHomeFigures';

/** From here on three cards stand in a row, and their figures can be read whole. */
const THREE_CARDS_FROM = 800;

const { homePage, goods } = Features;

/** The shop's business of today, or of other days, on one screen. */
export const IndexScreen = observer(function IndexScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width, height } = useLayout();
  const isWide = width >= THREE_CARDS_FROM;
  const cardStyle = isWide && styles.sharedRow;
  const { homeFigures, commonStore, goodPropsStore } = stores;
  const { figures, showsNumbers, loadError } = homeFigures;
  const { userCustSumDiary: customers, invDiary } = figures;
  useHomeFigures(navigation);
  useHomeNotices(navigation);
  const [isRefreshing, setRefreshing] = useState(false);
  const scroll = useTaskScroll();
  const [actions] = useState(() => createHomeActions(navigation));

  const currencyUnit = commonStore.curMoneyUnit;
  const goodsUnit = goodPropsStore.defUnit;
  const isShown = (right: string) => showsNumbers && PermissionSvc.hasPermission(right);

  async function refresh() {
    setRefreshing(true);
    await homeFigures.load();
    setRefreshing(false);
  }

  function renderGoodModuleCell() {
    if (!maySeeGoods()) return null;
    const figure = (num: number) => (PermissionSvc.hasPermission(goods.query) ? num : HIDDEN);
    return (
      <IndexCommonCell
        iconRequire={<CellIcon kind="goods" />}
        title={t('goods')}
        textItems={[
          {
            title: t('stockChange'),
            num: figure(invDiary.addNum),
            unit: goodsUnit,
            tapHandler: actions.onStockChangeClick,
          },
          { title: t('stockNum'), num: figure(invDiary.stockNum), unit: goodsUnit },
        ]}
        showsNumbers={isShown(homePage.goodsSum)}
        onItemClick={actions.onGoodsClick}
        onAdd={actions.onGoodsAdd}
        taskStepKey="createSpu"
        style={cardStyle}
      />
    );
  }

  return (
    <View style={styles.page}>
      <ScrollView
        ref={scroll}
        style={styles.scroll}
        contentContainerStyle={[styles.content, width > height && styles.landscape]}
        refreshControl={<PullToRefresh refreshing={isRefreshing} onRefresh={refresh} />}
      >
        <DaysRow />
        {loadError ? (
          <HomeNotice text={loadError} action={t('reload')} onPress={homeFigures.load} />
        ) : null}
        <OnlinePayNotice />
        {commonStore.noticeWarningShow && (
          <NoticeWarningShowView
            salesEndDateCount={commonStore.salesEndDateCount}
            onItemClick={actions.onNoticeItemClick}
          />
        )}
        {figures.unpaidSales ? (
          <HomeNotice
            text={t('unpaidSales', { num: figures.unpaidSales })}
            onPress={() => navigation.navigate('TodoListScreen')}
          />
        ) : null}
        <NewbieTaskCard />
        <IndexSaleGoodsCell
          salesDiary={figures.salesDiary}
          showsNumbers={isShown(homePage.saleSum)}
          pieData={PermissionSvc.hasPermission(homePage.saleSum) ? homeFigures.pieData : undefined}
          currencyUnit={currencyUnit}
          goodsUnit={goodsUnit}
          onItemClick={actions.onSaleItemClick}
          onAdd={actions.onSaleAdd}
        />
        <View style={isWide ? styles.row : styles.column}>
          <IndexCommonCell
            iconRequire={<CellIcon kind="purchase" />}
            title={t('purchase')}
            textItems={[
              {
                title: t('purchaseMoney'),
                num: PermissionSvc.hasGeneralPermission(Generals.purprice)
                  ? invDiary.purMoney
                  : HIDDEN,
                unit: currencyUnit,
              },
              { title: t('purchaseNum'), num: invDiary.purNum, unit: goodsUnit },
            ]}
            showsNumbers={isShown(homePage.purchaseSum)}
            onItemClick={actions.onPurchaseClick}
            onAdd={actions.onPurchaseAdd}
            taskStepKey="createPurBackBill"
            style={cardStyle}
          />
          <IndexCommonCell
            iconRequire={<CellIcon kind="cust" />}
            title={t('customers')}
            textItems={[
              { title: t('newCustomers'), num: customers.addNum, unit: t('person') },
              { title: t('allCustomers'), num: customers.sumNum, unit: t('person') },
              { title: t('recentBirthdays'), num: customers.recentBirthNum, unit: t('person') },
            ]}
            showsNumbers={showsNumbers}
            onItemClick={actions.onCustomerClick}
            onAdd={actions.onCustomerAdd}
            taskStepKey="createCustomer"
            style={cardStyle}
          />
          {renderGoodModuleCell()}
        </View>
        {isWide ? <QuickFuncCard navigation={navigation} /> : null}
      </ScrollView>
      <QuickFuncEntryCore navigation={navigation} />
    </View>
  );
});

function daysText(start: string, end: string) {
  if (start !== end) return `${start} ${t('rangeTo')} ${end}`;
  const isToday = start === DateUtl.currentDate();
  return `${isToday ? t('today') : start} ${DateUtl.getWeekFromDate(start)}`;
}

/** The days that the figures are about, and the switch that hides them from a customer's eyes. */
const DaysRow = observer(function DaysRow() {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { homeFigures } = stores;
  const { queryStartDate: start, queryEndDate: end, showsNumbers } = homeFigures;
  const [isShowCalender, setShowCalender] = useState(false);

  async function choose(days: { start: string; end: string }) {
    Toast.loading();
    try {
      await homeFigures.loadDays(days.start, days.end);
      Toast.dismiss();
    } catch (error) {
      Toast.dismiss(() => showError(error));
    }
  }

  function openCalendar() {
    setShowCalender(true);
    chooseDays({
      chosen: { start, end },
      onChoose: choose,
      onClosed: () => setShowCalender(false),
    });
  }

  return (
    <View style={styles.daysRow}>
      <DateShowView
        text={daysText(start, end)}
        isShowCalender={isShowCalender}
        onDateClick={openCalendar}
      />
      <Touchable
        role="switch"
        aria-checked={showsNumbers}
        aria-label={t('showFigures')}
        hitSlop={10}
        onPress={homeFigures.toggleNumbers}
      >
        <IconFont
          name={showsNumbers ? 'ic_eye' : 'ic_eye_off'}
          size={22}
          color={colors.qk_tertiaryInfoColor}
        />
      </Touchable>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    scroll: { flex: 1 },
    content: {
      width: '100%',
      maxWidth: 1120,
      alignSelf: 'center',
      gap: 12,
      paddingHorizontal: 12,
      paddingTop: 4,
      // The last card can be scrolled out from under the floating button.
      paddingBottom: 96,
    },
    landscape: { paddingTop: 24 },
    daysRow: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingRight: 4,
    },
    column: { gap: 12 },
    row: { flexDirection: 'row', gap: 12 },
    sharedRow: { flex: 1 },
  });
}
