import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { View } from 'react-native';
import type { KeyboardAwareScrollViewRef } from 'react-native-keyboard-controller';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { NoteLink } from '../../components/form/NoteLink';
import { useReading } from '../../components/list/useReading';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type AlertRules, canAlertByType } from '../../components/reminder/alertRules';
import { RemindType, RemindView } from '../../components/reminder/RemindView';
import { EventBus } from '../../core/events/EventBus';
import { saveParameter } from '../../core/parameters/saveParameter';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import { track } from '../../core/usage/track';
import { usageName } from '../../core/usage/usageName';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { openSmsMarketingPortal } from '../smsMarketing';
import { ActGroupFlag, ActivityApi, SpuRange } from './ActivityApi';
import { ActivityDayRow } from './ActivityDayRow';
import type { ActivityEditStore, ActivityOpening, PickedGoods } from './ActivityEditStore';
import { ActivityRules } from './ActivityRules';
import { ActivityType } from './activityRule';
import { isRuleMeant } from './isRuleMeant';
import { missingText } from './missingText';
import { type EditorOrigin, trackSavedActivity } from './trackSavedActivity';
import { useClashQuestion } from './useClashQuestion';
import { whatAddsUp } from './whatAddsUp';

export interface ActivityEditParams extends ActivityOpening {
  /** Called once, after the activity was saved and before the page closes. */
  onComplete?: () => void;
  from?: EditorOrigin;
}

interface Props extends ScreenProps<ActivityEditParams | undefined> {
  store: ActivityEditStore;
  title?: string;
  /** Where goods are more than chosen: opens them, or adds some to an activity that is only read. */
  openGoods?: (isAdding: boolean) => unknown;
}

const STATES: Record<ActGroupFlag, TextKey> = {
  [ActGroupFlag.inProgress]: 'activityInProgress',
  [ActGroupFlag.notStarted]: 'activityNotStarted',
  [ActGroupFlag.ended]: 'alreadyEnd',
};

const RANGES = [
  [SpuRange.all, 'allGoods'],
  [SpuRange.part, 'partGoods'],
  [SpuRange.exceptSpecial, 'exceptSpecialGoodsTip'],
] as const;

/** Customers have to hear of an offer. */
async function proposeMessages() {
  if (stores.commonStore.unreached.sms) return;
  const alertRules: AlertRules = { alertType: 3, pCodes: Features.appMarket.sms };
  if (!(await canAlertByType(RemindType.activity, 0, alertRules))) return;
  RemindView.show({ msgType: RemindType.activity, onPress: openSmsMarketingPortal });
}

const sure = (text: TextKey) => asyncConfirmAlert({ message: t(text), showCancelBtn: true });

/** An activity of any kind: read, made, changed or copied. */
export const ActivityEditPage = observer(function ActivityEditPage(props: Props) {
  const { navigation, route, store, openGoods } = props;
  const { kind, canEdit } = store;
  const { actId, onComplete, from } = route.params ?? {};
  const page = useDuoNewbieActivity();
  const isBusy = useRef(false);
  const scroll = useRef<KeyboardAwareScrollViewRef>(null);
  const ruleRows = useRef(new Map<string, View | null>());
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.hasChanges,
    draft: store.keepsDraft ? store.draft : undefined,
  });
  const isFullReduction = kind.type === ActivityType.fullReduction;

  const note = (step: string) => track(kind.event, { step });

  function noteOpened() {
    const state = store.groupFlag === undefined ? '新建' : usageName(STATES[store.groupFlag]);
    if (isFullReduction) note(`进入编辑页面(${state})`);
  }

  const { unread } = useReading(async () => {
    if (!actId) return noteOpened();
    const { showCopyTips } = await store.loadDetails();
    noteOpened();
    if (showCopyTips) Toast.show(t('copyFilterRuleDescription'));
  });

  useEffect(() => {
    // It may be ended in the list beside.
    async function renew() {
      if (!actId || store.editType === 'create') return;
      await store.loadDetails();
      if (store.groupFlag === ActGroupFlag.ended) store.show();
    }
    return EventBus.on(kind.updated, () => renew().catch(showError));
  }, [actId, store, kind]);

  useClashQuestion(store, page);

  /** One thing at a time, however often it is pressed. */
  async function once(work: () => Promise<unknown>) {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      await work();
    } catch (error) {
      if (page.valid()) showError(error);
    } finally {
      isBusy.current = false;
    }
  }

  /** Till and goods know of full reductions only while the business uses them. */
  async function switchOn() {
    if (!isFullReduction || stores.commonStore.enableFullReduction) return;
    await saveParameter('enable_act_full_reduce', true);
  }

  /** Long ladders end far below what is wrong in them. */
  function showFault() {
    const fault = store.check();
    if (!fault) return;
    const wrong = store.ruleItems.find(({ faults }) => faults.num || faults.value);
    const top = fault === 'pleaseInputRule' && wrong && ruleRows.current.get(wrong.key)?.offsetTop;
    scroll.current?.scrollTo({ y: top || 0 });
  }

  const save = () =>
    once(async () => {
      endEditing();
      showFault();
      if (!(await isRuleMeant(store))) return;
      const isNew = !store.record;
      await withLoading(() => store.commit(), t('isSaving'));
      trackSavedActivity(kind, { isNew, from, spuRange: store.spuRange });
      await switchOn().catch(showError);
      const isStaying = store.returnsToView;
      if (isStaying) store.show();
      EventBus.emit(kind.updated);
      if (!page.valid()) return;
      // The proposal would stand beneath the word that all is saved.
      const propose = isNew && isFullReduction && !isStaying ? proposeMessages : undefined;
      Toast.success(t('saveSuccess'), propose && 1, false, propose);
      if (isStaying) return;
      onComplete?.();
      navigation.goBack();
    });

  function edit() {
    if (!PermissionSvc.hasPermissionAndShowMessage(kind.edit)) return;
    note('详情编辑');
    once(() => withLoading(() => store.edit()));
  }

  function copy() {
    if (!PermissionSvc.hasPermissionAndShowMessage(kind.add)) return;
    note('复制');
    navigation.push(kind.editor, { actId, type: 'create', from: 'copy' });
  }

  function addGoods() {
    if (!PermissionSvc.hasPermissionAndShowMessage(kind.edit)) return;
    const { navigate } = ownedNavigation(navigation);
    once(async () => {
      const { data } = await ActivityApi.fetchIsChainControl();
      if (data.val) return Toast.show(t('marketingChainControlled'));
      note(`${store.isCreateByCurrentShop ? '' : '非'}创建门店 添加货品`);
      if (openGoods) return openGoods(true);
      await withLoading(() => store.findConflicts());
      const own = store.spus.map(({ spuId }) => spuId);
      navigate('CommonGoodsSelectionScreen', {
        enableClassMulti: true,
        selectedSpuIds: own,
        thisConflictSpuIds: own,
        conflictSpuIds: store.conflictSpu,
        async submitNewlyGoodsFun(goods: PickedGoods[]) {
          await withLoading(() => store.addGoods(goods), t('isSaving'));
          EventBus.emit(kind.updated);
        },
      });
    });
  }

  function chooseShops() {
    const { shops } = store;
    const isElsewhere = !shops.some(({ id }) => Number(id) === Number(stores.commonStore.shopId));
    navigation.navigate('MultiShopChooseScreen', {
      chooseList: shops,
      defaultChooseAllShop: !shops.length,
      emptyReturnNull: true,
      enableRemoveCurrShop: shops.length > 0 && isElsewhere,
      onSuccess: (chosen: { id: number; name: string }[] | null) => {
        if (chosen) store.setShops(chosen);
      },
    });
  }

  function pickGoods() {
    if (!store.startDate || !store.endDate) return AppAlert.alert(t('hint'), t('pleaseSetActTime'));
    const { navigate } = ownedNavigation(navigation);
    once(async () => {
      await withLoading(() => store.findConflicts());
      if (store.isAllTaken) return AppAlert.alert(t('hint'), t('cannotCreateFullReductionNow'));
      navigate('CommonGoodsSelectionScreen', {
        enableSelAll: true,
        enableClassMulti: true,
        conflictSpuIds: store.conflictSpu,
        selectedSpuIds: store.spus.map(({ spuId }) => spuId),
        onValueChanged(goods: PickedGoods[]) {
          const before = store.spuRange;
          store.chooseGoods(goods);
          const isForAllNow = store.spuRange === SpuRange.all && before !== SpuRange.all;
          if (isForAllNow) Toast.show(t('switchAllGoodsWhenNotSel'));
        },
        onSelAllWithFilterParams: (params: object) => store.takeAllMatching(params),
      });
    });
  }

  function chooseGoods() {
    if (openGoods) return openGoods(false);
    if (!canEdit) {
      const { actType } = store.record ?? {};
      navigation.navigate('ActGoodsListScreen', { actId, actType, spuIds: [] });
      return;
    }
    const options = RANGES.map(([, title]) => t(title));
    ActionSheet.showActionSheetWithOptions(
      { title: t('activityGoods'), options },
      async (index) => {
        if (index < 0) return;
        const [range] = RANGES[index];
        if (range === SpuRange.part) return pickGoods();
        const hasGoods = store.spus.length > 0 || Boolean(store.spuRangeParam);
        if (!hasGoods || (await sure('clearGoodsWhenSwitch'))) store.setSpuRange(range);
      },
    );
  }

  async function changeRule(type: Parameters<typeof store.setRuleType>[0]) {
    const isKept = kind.keepsBothRules || store.isRuleEmpty;
    if (isKept || (await sure('switchingClearsRule'))) store.setRuleType(type);
  }

  const rightItem = () => {
    if (canEdit || !store.isLoaded) return undefined;
    if (store.groupFlag === ActGroupFlag.ended) return t('copyActivity');
    return store.takesGoods ? t('addDiscountGoods') : undefined;
  };

  const missing = (field: keyof typeof store.missing) => missingText(store, field);
  const isRunning = store.groupFlag === ActGroupFlag.inProgress;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={
          isFullReduction
            ? t(store.condition === 'num' ? 'fullNumberDisc' : 'fullAmountDisc')
            : (props.title ?? t(kind.title))
        }
        onLeftClickHandler={leave}
        navigationRightItem={rightItem()}
        onRightClickHandler={store.groupFlag === ActGroupFlag.ended ? copy : addGoods}
      />
      {store.isLoaded ? null : unread}
      {store.isLoaded ? (
        <DuoContentSafeAreaView>
          <FormScroll ref={scroll}>
            <FormEditorCell
              title={t('activityName')}
              placeholder={t('inputScoreMultipleName')}
              value={store.actName}
              maxLength={longestName(kind.nameCharacters)}
              readOnly={!canEdit}
              fault={missing('actName')}
              showSeparator
              onValueChange={(text) => {
                const fault = store.setName(text);
                // Marks that no name has are gone from it.
                return { errorMessage: fault ? t(fault) : '', echoValue: store.actName };
              }}
            />
            {store.groupFlag !== undefined && !canEdit ? (
              <FormEditorCell
                readOnly
                showSeparator
                title={t('state')}
                value={t(STATES[store.groupFlag])}
              />
            ) : null}
            <ActivityDayRow store={store} field="startDate" canChange={canEdit && !isRunning} />
            <ActivityDayRow store={store} field="endDate" canChange={canEdit} />
            {canEdit ? null : (
              <FormEditorCell
                readOnly
                showSeparator
                title={t('createShop')}
                value={
                  stores.commonStore.shops.find(({ id }) => Number(id) === store.record?.shopId)
                    ?.name
                }
              />
            )}
            <FormEditorCell
              title={t('applicableStores')}
              value={store.shopsText}
              readOnly={!canEdit}
              onPress={canEdit ? chooseShops : undefined}
              showSeparator
            />
            <FormEditorCell
              title={t('activityGoods')}
              value={store.goodsText}
              placeholder={t('pleaseSelect')}
              onPress={canEdit || store.spuRange === SpuRange.part ? chooseGoods : undefined}
              readOnly={!canEdit && store.spuRange !== SpuRange.part}
              fault={missing('goods')}
            />
            {kind.ladderNote ? (
              <ActivityRules {...{ store, changeRule }} rows={ruleRows.current} />
            ) : (
              <NoteLink text={t(whatAddsUp(kind.type))} />
            )}
          </FormScroll>
          {store.isChangeable ? (
            <FormFooter text={t(canEdit ? 'save' : 'edit')} onClick={canEdit ? save : edit} />
          ) : null}
        </DuoContentSafeAreaView>
      ) : null}
      <CustomKeyboardToolbar />
    </Page>
  );
});
