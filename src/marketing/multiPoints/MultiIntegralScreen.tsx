/*
 * Lists the activities of one state at a time, with tabs, a search and the ways to add, copy, stop
 * and automatic multiples. Tabs and search first write to the MultiIntegralStore and then reload,
 * because the store builds its request from these values. The same store travels in the route to
 * the details and form pages. An ADD_MULTI_POINTS event reloads the list, also when it is emitted
 * here after a stop.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { WithTextIcon } from '../../components/icons/WithTextIcon';
import { PagedList } from '../../components/list/PagedList';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { AppConfig } from '../../core/AppConfig';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityRow } from './ActivityRow';
import { MultiIntegralStore } from './MultiIntegralStore';
import { ActivityState, type MultiPointsActivity } from './multiPointsApi';

/**
 * The tabs stand in this order, and the active one is found by its position here.
 */
const TABS: [state: number, title: TextKey][] = [
  [ActivityState.inProgress, 'activityInProgress'],
  [ActivityState.notStarted, 'activityNotStarted'],
  [ActivityState.ended, 'alreadyEnd'],
];

/**
 * A state without a question, such as ended, is stopped without asking.
 */
const END_QUESTIONS: Record<number, TextKey | undefined> = {
  [ActivityState.inProgress]: 'endInProgress',
  [ActivityState.notStarted]: 'endBeforeStart',
};

const { manyIntegral } = Features;

/**
 * For taps, since it tells the user when the right is missing. What is only rendered by a right
 * asks hasPermission, which is used without a message.
 */
const isAllowed = (right: string) =>
  PermissionSvc.hasPermissionAndShowMessage(right, t('hasNoPermission'));

function openHelp() {
  openHelpDoc(AppConfig.multiPointsDocId);
  track('UA_APP_STORE', { step: '进入', appName: '多倍积分帮助文档' });
}

/** The periods in which sales earn a multiple of their points. */
export const MultiIntegralScreen = observer(function MultiIntegralScreen({
  navigation,
}: Pick<ScreenProps, 'navigation'>) {
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new MultiIntegralStore());
  const reload = () => store.reload().catch(showError);
  const search = (text: string) => {
    store.setSearchToken(text);
    reload();
  };
  const maySet = PermissionSvc.hasPermission(manyIntegral.settings);

  // The store stays the same for the life of the screen, so this subscribes once. What EventBus.on
  // returns is the effect's cleanup. The function reload above is new in each render and would
  // subscribe anew each time if it were a dependency.
  useEffect(() => {
    const renew = () => store.reload().catch(showError);
    return EventBus.on(EventTypes.ADD_MULTI_POINTS, renew);
  }, [store]);

  function add() {
    if (isAllowed(manyIntegral.add)) navigation.navigate('AddMultiIntagralScreen', { store });
  }

  // The details page fetches the activity and then replaces itself with the form.
  function copy({ id }: MultiPointsActivity) {
    if (!isAllowed(manyIntegral.add)) return;
    navigation.navigate('MultiIntegralDetailsScreen', { store, id, isCopy: true });
  }

  // The right is checked before the question. There is no reload here: the event at the end brings
  // it through the subscription above, and a failed stop emits nothing.
  async function stop({ id, flag }: MultiPointsActivity) {
    if (!isAllowed(manyIntegral.stop)) return;
    const question = END_QUESTIONS[flag];
    // Either true or the promise of the user's answer; await takes both.
    const isSure = !question || asyncConfirmAlert({ message: t(question), showCancelBtn: true });
    if (!(await isSure)) return;
    try {
      await withLoading(() => store.stop(id));
      Toast.show(t('operateSuccess'));
      // The activity may be open beside the list.
      EventBus.emit(EventTypes.ADD_MULTI_POINTS);
    } catch (error) {
      showError(error);
    }
  }

  function openAutomatic() {
    // Either right is enough. The first check is silent, so the message appears only if both are
    // missing.
    const mayOpen = PermissionSvc.hasPermission(manyIntegral.add) || isAllowed(manyIntegral.edit);
    if (mayOpen) navigation.navigate('AutoIssueBirthPointsScreen');
  }

  const renderActivity = ({ item }: { item: MultiPointsActivity }) => (
    <ActivityRow
      activity={item}
      onPress={() => navigation.navigate('MultiIntegralDetailsScreen', { store, id: item.id })}
      onCopy={() => copy(item)}
      onStop={() => stop(item)}
    />
  );

  const { gradientColor } = useTheme().colors;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('multiIntegral')}
        showHintIcon={hasMakerPages()}
        hintIconClick={openHelp}
        navigationRightItems={maySet ? [t('setting'), t('add')] : [t('add')]}
        onRightItemsClickHandler={(index) => {
          // Without the settings right the add button is the only item and has index 0 itself, so
          // the index alone doesn't tell which was pressed.
          if (maySet && index === 0) navigation.navigate('AutoMultiPointsSettingsScreen');
          else add();
        }}
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={TABS.map(([key, title]) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={TABS.findIndex(([state]) => state === store.listType)}
          onTabItemClick={(_index, { key }) => {
            // Another tap on the active tab keeps the rows and sends no request.
            if (key === store.listType) return;
            store.setListType(key);
            reload();
          }}
        />
        <UseGuideView
          storageKey="multiIntegral"
          title={t('swipeLeftToEnd')}
          rowCount={store.dataSource.length}
        />
        <SearchView
          hint={t('searchByAct')}
          historyKey="MultiIntegralScreen"
          defaultValue={store.searchToken}
          onTextChange={search}
        />
        <Page>
          <PagedList
            store={store}
            renderItem={renderActivity}
            emptyText={t('noScoreMultipleInfo')}
            footerContainerStyle={styles.footer}
          />
          <DebouncedTouchable
            style={[styles.automatic, { bottom: 24 + bottom }]}
            accessibilityRole="button"
            accessibilityLabel={t('autoMultiplePoints')}
            onPress={openAutomatic}
          >
            <WithTextIcon
              backgroundColor={gradientColor}
              name="yingyong-duobeijifen"
              text={t('automatic')}
              viewSize={60}
              size={24}
            />
          </DebouncedTouchable>
        </Page>
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The button's bottom is set where it is rendered, since it depends on the safe area: an inset of
 * 34 gives 58.
 */
const styles = StyleSheet.create({
  // The last row can be scrolled out from under the round button.
  footer: { height: 120, alignItems: 'flex-start' },
  automatic: { position: 'absolute', right: 16 },
});
