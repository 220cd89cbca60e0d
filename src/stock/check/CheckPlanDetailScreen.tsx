import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormFooter } from '../../components/form/FormFooter';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { StatusTag } from '../../components/list/StatusTag';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { captioned, listed } from '../../core/texts/punctuation';
import { useScannedCodes } from '../../devices/useScannedCodes';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckBillCell } from './CheckBillCell';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';
import { CheckPlanSums } from './CheckPlanSums';
import { type CheckBill, checkTypeName, PlanState, planStateName } from './checkPlans';
import { openCheckEditor } from './openCheckEditor';
import { deal, isOwnPlan, mayTake, planActions } from './planActions';
import { useCheckUpdates } from './useCheckUpdates';

interface Params {
  store: CheckPlanDetailStore;
}

interface Props {
  store: CheckPlanDetailStore;
}

/** A plan: who has counted what for it, and what can be done with it. */
export const CheckPlanDetailScreen = observer(function CheckPlanDetailScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(route.params.store);
  const { planID, checkBasicInfo } = store;
  const isOpen = checkBasicInfo.flag === PlanState.open;
  const scanned = useRef<string[]>([]);
  useCheckUpdates(() => store.reload());
  useEffect(() => {
    return EventBus.on(EventTypes.APPLY_COUNT, ({ planId }) => {
      // The count is in a new one where somebody has processed this one meanwhile.
      const plan = planId === store.planID ? store : new CheckPlanDetailStore(planId);
      plan
        .reload()
        .then(() => deal.run(plan))
        .catch(showError);
    });
  }, [store]);

  function count(codes?: string[]) {
    if (!isOwnPlan(store)) return;
    openCheckEditor(navigation, store, { codes });
  }

  /** Who begins a count by scanning may be faster than the plan is read, and than the editor opens. */
  async function countScanned(code: string) {
    scanned.current.push(code);
    if (scanned.current.length > 1) return;
    try {
      if (!store.checkBasicInfo.flag) await withLoading(() => store.reload());
      if (navigation.isFocused()) count(scanned.current);
    } catch (error) {
      showError(error);
    }
    // Nothing has opened that would take them.
    if (navigation.isFocused()) scanned.current = [];
  }

  // Nor will it, once this page is in use again.
  useEffect(
    () =>
      navigation.addListener('focus', () => {
        scanned.current = [];
      }),
    [navigation],
  );

  async function remove({ id, ver }: CheckBill) {
    if (!isOwnPlan(store)) return;
    const message = t('deleteCheckBillTips');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await withLoading(() => store.deleteCheckBill({ id, ver })).catch(showError);
  }

  const mayCount = PermissionSvc.hasPermission(Features.check.add);
  useScannedCodes(mayCount && (isOpen || !checkBasicInfo.flag) ? countScanned : undefined);
  const mayDelete = isOpen && mayCount;
  const actions = planActions(checkBasicInfo.flag).filter(mayTake);
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('checkPlanDetail')}
        navigationRightItem={t('sumByCheckPlan')}
        onRightClickHandler={() => navigation.navigate('CheckSummaryScreen', { planId: planID })}
      />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          emptyText={t('noCheckBills')}
          ItemSeparatorComponent={undefined}
          ListHeaderComponent={<Head store={store} />}
          renderItem={({ item }) => (
            <CheckBillCell
              bill={item}
              onPress={() =>
                navigation.navigate('CheckPlanBillScreen', { plan: store, billId: item.id })
              }
              onDelete={mayDelete && item.flag !== -1 ? () => remove(item) : undefined}
            />
          )}
        />
        {isOpen && mayCount ? (
          <FormFooter text={t('addCheckPlanBill')} onPress={() => count()} />
        ) : null}
        {checkBasicInfo.flag && (!isOpen || actions.length) ? (
          <View style={[styles.bar, { paddingBottom: bottom }]}>
            <View style={styles.sums}>{isOpen ? null : <CheckPlanSums store={store} />}</View>
            {actions.map((action) => (
              <DebouncedTouchable
                key={action.title}
                style={styles.action}
                accessibilityRole="button"
                onPress={async () => {
                  const isDone = await action.run(store);
                  if (isDone && action.title === 'copy' && navigation.isFocused()) {
                    navigation.goBack();
                  }
                }}
              >
                <IconFont color={colors.qk_secondaryInfoColor} {...action.iconConfig} size={20} />
                <Text style={styles.actionText}>{t(action.title)}</Text>
              </DebouncedTouchable>
            ))}
          </View>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const STATES: Record<number, string> = { 1: 'warning', 2: 'success' };

/** What the plan takes in, whose it is and how far it has come. */
const Head = observer(function Head({ store }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, checkType, flag, proDate, leftOut, vxCaption = {} } = store.checkBasicInfo;
  const { seasonalNum: seasonal = 0, stoppedNum: stopped = 0 } = leftOut ?? {};
  const { spuClassIds, spuBrandIds, spuSuppIds, spuSeasonIds, shopId } = vxCaption;
  const chosen = [spuClassIds, spuBrandIds, spuSuppIds, spuSeasonIds].filter(Boolean);
  const isOther = flag && !store.isCurrShopOrder;
  return (
    <View style={styles.head}>
      <View style={styles.line}>
        <Text style={styles.number} selectable>
          {billNo}
        </Text>
        {flag ? <StatusTag text={t(planStateName(flag))} status={STATES[flag]} /> : null}
      </View>
      {checkType === undefined ? null : (
        <Text style={styles.scope} numberOfLines={3}>
          {chosen.length
            ? captioned(t(checkTypeName(checkType)), listed(chosen.join().split(',')))
            : t(checkTypeName(checkType))}
        </Text>
      )}
      <Text style={styles.note}>
        {[DateUtl.dateText(proDate), vxCaption.createdBy, isOther && shopId]
          .filter(Boolean)
          .join(' · ')}
      </Text>
      {seasonal || stopped ? (
        <Text style={styles.warning}>{t('checkLeavesOut', { seasonal, stopped })}</Text>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: {
      gap: 6,
      marginBottom: 10,
      padding: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    number: text.heading,
    scope: text.body,
    note: text.note,
    warning: { ...text.note, color: colors.qk_orangeColor },
    bar: {
      minHeight: 58,
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sums: { flex: 1, paddingHorizontal: 16, paddingVertical: 6, gap: 2 },
    action: {
      minWidth: 78,
      height: 58,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      paddingHorizontal: 10,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
    actionText: text.caption,
  });
}
