import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../components/form/Touchable';
import { IconFont } from '../components/icons/IconFont';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { useLayout } from '../components/theme/DuoMeasuredLayout';
import { FontType } from '../components/theme/FontType';
import { ScreenScale } from '../components/theme/ScreenScale';
import { useTheme } from '../components/theme/ThemeKit';
import { DateUtl } from '../core/numbers/DateUtl';
import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { readingRights } from '../core/rights/readingRights';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { Page } from '../duo/Page';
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

const { homePage, sale, customer, provider, goods } = Features;

/** The shop's business of today, or of other days, on one screen. */
export const IndexScreen = observer(function IndexScreen({ navigation }: ScreenProps) {
  const { width, height } = useLayout();
  const isWide = width >= THREE_CARDS_FROM;
  const cardStyle = isWide && styles.sharedRow;
  const { homeFigures, commonStore, goodPropsStore } = stores;
  const { figures, showsNumbers, loadError } = homeFigures;
  const { userCustSumDiary: customers, invDiary, soldAhead } = figures;
  useHomeFigures(navigation);
  useHomeNotices(navigation);
  const [isRefreshing, setRefreshing] = useState(false);
  const scroll = useTaskScroll();
  const [actions] = useState(() => createHomeActions(navigation));

  const currencyUnit = commonStore.curMoneyUnit;
  const goodsUnit = goodPropsStore.defUnit;
  const may = PermissionSvc.hasPermission;
  const ifAllowed = (right: string, action: () => void) => (may(right) ? action : undefined);

  async function refresh() {
    setRefreshing(true);
    await homeFigures.load();
    setRefreshing(false);
  }

  return (
    <Page>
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
        {soldAhead ? (
          <HomeNotice
            text={t('clockIsWrong', { day: DateUtl.dateText(soldAhead) })}
            onPress={() => actions.onSalesAheadClick(soldAhead)}
          />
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
            onPress={actions.onUnpaidSalesClick}
          />
        ) : null}
        <NewbieTaskCard />
        {[...readingRights.sale, sale.add].some(may) ? (
          <IndexSaleGoodsCell
            salesDiary={figures.salesDiary}
            hasFigures={may(homePage.saleSum)}
            showsNumbers={showsNumbers}
            pieData={homeFigures.pieData}
            currencyUnit={currencyUnit}
            goodsUnit={goodsUnit}
            onItemClick={actions.onSaleItemClick}
            onAdd={ifAllowed(sale.add, actions.onSaleAdd)}
          />
        ) : null}
        <View style={isWide ? styles.row : styles.column}>
          {readingRights.purchase.some(may) ? (
            <IndexCommonCell
              iconRequire={<CellIcon kind="purchase" />}
              title={t('purchase')}
              textItems={
                may(homePage.purchaseSum)
                  ? [
                      ...(PermissionSvc.hasGeneralPermission(Generals.purprice)
                        ? [
                            {
                              title: t('purchaseMoney'),
                              num: invDiary.purMoney,
                              unit: currencyUnit,
                            },
                          ]
                        : []),
                      { title: t('purchaseNum'), num: invDiary.purNum, unit: goodsUnit },
                    ]
                  : []
              }
              showsNumbers={showsNumbers}
              onItemClick={actions.onPurchaseClick}
              onAdd={actions.onPurchaseAdd}
              style={cardStyle}
            />
          ) : null}
          {[customer.query, provider.query, customer.add].some(may) ? (
            <IndexCommonCell
              iconRequire={<CellIcon kind="cust" />}
              title={t('customers')}
              textItems={[
                { title: t('newCustomers'), num: customers.addNum, unit: t('person') },
                { title: t('allCustomers'), num: customers.sumNum, unit: t('person') },
                {
                  title: t('recentBirthdays'),
                  num: customers.recentBirthNum,
                  unit: t('person'),
                  tapHandler: may(customer.query) ? actions.onBirthdaysClick : undefined,
                },
              ]}
              showsNumbers={showsNumbers}
              onItemClick={actions.onCustomerClick}
              onAdd={ifAllowed(customer.add, actions.onCustomerAdd)}
              taskStepKey="createCustomer"
              style={cardStyle}
            />
          ) : null}
          {maySeeGoods() ? (
            <IndexCommonCell
              iconRequire={<CellIcon kind="goods" />}
              title={t('goods')}
              textItems={
                may(goods.query) && may(homePage.goodsSum)
                  ? [
                      {
                        title: t('stockChange'),
                        num: invDiary.addNum,
                        unit: goodsUnit,
                        tapHandler: actions.onStockChangeClick,
                      },
                      { title: t('stockNum'), num: invDiary.stockNum, unit: goodsUnit },
                    ]
                  : []
              }
              showsNumbers={showsNumbers}
              onItemClick={actions.onGoodsClick}
              onAdd={ifAllowed(goods.add, actions.onGoodsAdd)}
              taskStepKey="createSpu"
              style={cardStyle}
            />
          ) : null}
        </View>
        {isWide ? <QuickFuncCard navigation={navigation} /> : null}
      </ScrollView>
      <QuickFuncEntryCore navigation={navigation} />
    </Page>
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
      <Text style={[styles.shop, { color: colors.qk_secondaryInfoColor }]} numberOfLines={1}>
        {stores.shopManageStore.shopHere}
      </Text>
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

const styles = StyleSheet.create({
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
  shop: {
    flex: 1,
    marginHorizontal: 12,
    textAlign: 'right',
    fontSize: ScreenScale.font(FontType.subTitle),
  },
  column: { gap: 12 },
  row: { flexDirection: 'row', gap: 12 },
  sharedRow: { flex: 1 },
});
