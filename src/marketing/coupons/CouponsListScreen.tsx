import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { WithTextIcon } from '../../components/icons/WithTextIcon';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { AskedCodes } from '../../customer/memberCard/AskedCodes';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { refuseWhileEditedBeside } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type Coupon, CouponEffect } from './Coupon';
import { CouponListStore, CouponStates } from './CouponListStore';
import { CouponRow } from './CouponRow';
import { showCouponShareSheet } from './CouponShareSheet';
import { CouponsStore } from './CouponsStore';
import { openCouponsDetail } from './openCouponsDetail';
import { prepareShare } from './prepareShare';
import { stopCoupons } from './stopCoupons';

const TABS: [flags: string, title: TextKey][] = [
  [CouponStates.usable, 'inForce'],
  [CouponStates.stopped, 'isStopped'],
  [CouponStates.over, 'couponsOver'],
];

const EFFECTS = [
  [CouponEffect.moneyOff, 'fullReductionCoupons'],
  [CouponEffect.discount, 'discountCoupons'],
] as const;

const { coupons } = Features;

const mayGrant = () =>
  PermissionSvc.hasPermissionAndShowMessage(coupons.grant, t('noSendCouponsPre'));

/** The shop's kinds of coupons: made, copied, given to customers, shared and stopped from here. */
export const CouponsListScreen = observer(function CouponsListScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const [store] = useState(() => new CouponListStore());
  const page = useDuoNewbieActivity();
  const reload = () => store.reload().catch(showError);
  const mayStop = PermissionSvc.hasPermission(coupons.stop);
  const isUsable = store.flags === CouponStates.usable;

  useEffect(() => {
    const renew = () => store.reloadShown().catch(showError);
    function showNew() {
      store.showStates(CouponStates.usable);
      store.reload().catch(showError);
    }
    EventBus.on(EventTypes.ADD_NEW_COUPON, showNew);
    EventBus.on(EventTypes.COUPONS_CHANGED, renew);
    return () => {
      EventBus.off(EventTypes.ADD_NEW_COUPON, showNew);
      EventBus.off(EventTypes.COUPONS_CHANGED, renew);
    };
  }, [store]);

  function add() {
    const options = EFFECTS.map(([, title]) => t(title));
    ActionSheet.showActionSheetWithOptions({ options }, (index) => {
      if (index < 0) return;
      const [execType] = EFFECTS[index];
      track('UA_COUPON', { step: '新增券', createEntry: '券列表', execType });
      navigation.navigate('CouponsEditorScreen', { store: new CouponsStore({ execType }) });
    });
  }

  function copy(coupon: Coupon) {
    if (PermissionSvc.hasPermissionAndShowMessage(coupons.add)) {
      openCouponsDetail(navigation, coupon, true);
    }
  }

  async function stop(stopped: readonly Coupon[]) {
    if (!stopped.length) return Toast.show(t('pleaseSelCoupons'));
    if (refuseWhileEditedBeside(route.key)) return;
    if (await stopCoupons(stopped)) store.changeManagerMode(false);
  }

  function giveOut({ id, bizType, effectPeriodType }: Coupon) {
    if (!mayGrant()) return;
    track('UA_COUPON', { step: '发放券', grantEntry: '券列表' });
    const granted = new CouponsStore({ couponsId: id, couponsType: bizType });
    navigation.navigate('CouponsChooseVipScreen', { id, effectPeriodType, store: granted });
  }

  async function share({ id }: Coupon) {
    if (!mayGrant()) return;
    track('UA_COUPON', { step: '发放券', grantEntry: '券列表' });
    try {
      const shared = await withLoading(() => prepareShare(id));
      if (page.valid()) showCouponShareSheet(shared);
    } catch (error) {
      if (page.valid()) showError(error);
    }
  }

  function openRules() {
    if (PermissionSvc.hasPermissionAndShowMessage(coupons.rules)) {
      navigation.navigate('CouponsAutoGrantScreen');
    }
  }

  const renderCoupon = ({ item }: { item: Coupon }) => (
    <CouponRow
      store={store}
      coupon={item}
      onPress={() => openCouponsDetail(navigation, item)}
      onCopy={() => copy(item)}
      onStop={() => stop([item])}
      onGiveOut={() => giveOut(item)}
      onShare={() => share(item)}
    />
  );

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('coupons')}
        showHintIcon={hasMakerPages()}
        hintIconClick={() => openHelpDoc(AppConfig.couponDocId)}
        navigationRightItem={
          <View style={styles.actions}>
            <FirstTimeHint
              storageKey="newFeaturecouponsCustAnalyze"
              text={t('couponAnalysisHint')}
              isReady={store.total > 0}
            >
              <Touchable
                hitSlop={8}
                accessibilityRole="button"
                accessibilityLabel={t('couponAnalysis')}
                onPress={() => navigation.navigate('CouponsAnalyzeScreen')}
              >
                <IconFont {...IconConfigs.analyze} color={theme.colors.qk_primaryInfoColor} />
              </Touchable>
            </FirstTimeHint>
            {PermissionSvc.hasPermission(coupons.add) && !store.managerMode ? (
              <Touchable hitSlop={8} accessibilityRole="button" onPress={add}>
                <Text style={styles.link}>{t('add')}</Text>
              </Touchable>
            ) : null}
          </View>
        }
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={TABS.map(([key, title]) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={TABS.findIndex(([flags]) => flags === store.flags)}
          onTabItemClick={(index) => {
            const [flags] = TABS[index];
            if (flags === store.flags) return;
            store.showStates(flags);
            reload();
          }}
        />
        {mayStop ? (
          <UseGuideView
            title={t('swipeLeftToStopCoupon')}
            storageKey="couponsList"
            rowCount={store.dataSource.length}
          />
        ) : null}
        <View style={styles.search}>
          <SearchBar
            style={styles.field}
            hint={t('searchByCoupons')}
            historyKey="CouponsListScreen"
            value={store.searchToken}
            onChangeText={(text) => store.setSearchToken(text)}
            onSubmitSearch={reload}
          />
          {isUsable && mayStop ? (
            <Touchable
              style={styles.several}
              accessibilityRole="button"
              onPress={() => store.changeManagerMode()}
            >
              <Text style={styles.link}>{t(store.managerMode ? 'cancel' : 'stopSeveral')}</Text>
            </Touchable>
          ) : null}
        </View>
        <Page>
          <PagedList
            store={store}
            ListHeaderComponent={<AskedCodes />}
            emptyText={t('noMoreCouponsInfo')}
            ItemSeparatorComponent={undefined}
            contentContainerStyle={styles.rows}
            renderItem={renderCoupon}
          />
          {store.managerMode ? null : (
            <NewbieTaskWrapper
              taskStepKey="createMemberRegisterPlanAutoGrant"
              isAbove
              style={styles.rulesPlace}
            >
              <Touchable
                accessibilityRole="button"
                accessibilityLabel={t('autoGrantCoupons')}
                onPress={openRules}
              >
                <WithTextIcon
                  backgroundColor={theme.colors.gradientColor}
                  name="youhuiquanfafang-xiaofeisongquan"
                  text={t('automatic')}
                  viewSize={60}
                  size={24}
                />
              </Touchable>
            </NewbieTaskWrapper>
          )}
        </Page>
        {store.managerMode ? (
          <TickedBar
            ticked={store.ticked}
            rows={store.dataSource}
            list={store}
            action={t('stopUsing')}
            onPress={() => stop(store.ticked.rows)}
            renderItem={renderCoupon}
          />
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    actions: { flexDirection: 'row', alignItems: 'center', gap: 18 },
    link: text.link,
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
    several: { height: 44, justifyContent: 'center', paddingRight: 16 },
    // The last coupon's buttons don't lie below the round one.
    rows: { paddingBottom: 96 },
    rulesPlace: { position: 'absolute', right: 16, bottom: 24 },
  });
}
