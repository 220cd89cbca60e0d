/*
 * Shows one activity read-only, or, in copy mode, passes straight on to the form for a new one.
 * The page has its own store for the activity's id; the reading given to useReading fills it, and
 * an ADD_MULTI_POINTS event runs renew. The list's store from the route isn't read here but handed
 * to the form, so that list and form work on the same MultiIntegralStore.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { StatusTag } from '../../components/list/StatusTag';
import { useReading } from '../../components/list/useReading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MultiIntegralDetailsStore } from './MultiIntegralDetailsStore';
import { detailsOf, type MultiIntegralStore } from './MultiIntegralStore';
import { ActivityState } from './multiPointsApi';

interface Params {
  store: MultiIntegralStore;
  id: number;
  /** The page only fetches what a new activity begins with. */
  isCopy?: boolean;
}

/**
 * Keyed by the activity's flag: title is a text key for t(), status the colour kind of the tag. A
 * further state needs its entry here, as the lookup below is cast to these keys.
 */
const STATES = {
  [ActivityState.inProgress]: { title: 'activityInProgress', status: 'success' },
  [ActivityState.notStarted]: { title: 'activityNotStarted', status: 'info' },
  [ActivityState.ended]: { title: 'alreadyEnd', status: 'default' },
} as const;

/** One multiple-points activity. */
export const MultiIntegralDetailsScreen = observer(function MultiIntegralDetailsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store: listStore, id, isCopy } = route.params;
  // The initializer runs once, so the store keeps the id of the first render.
  const [store] = useState(() => new MultiIntegralDetailsStore(id));
  const { activity } = store;

  const { renew, unread } = useReading(async () => {
    await store.load();
    // Asks the store and not the activity above, which still is what it was when this function was
    // rendered.
    if (!isCopy || !store.activity) return;
    const { actName, ruleValue } = store.activity;
    const known = { actName, ruleValue: String(ruleValue) };
    // Only name and multiple go along, without id, ver or dates, so the form begins a new
    // activity. As the page is replaced, going back from the form doesn't lead through it.
    navigation.replace('AddMultiIntagralScreen', { store: listStore, known });
  });
  useEffect(() => EventBus.on(EventTypes.ADD_MULTI_POINTS, renew), [renew]);

  function edit() {
    if (!activity) return;
    navigation.navigate('AddMultiIntagralScreen', {
      store: listStore,
      type: 'edit',
      known: detailsOf(activity),
    });
  }

  // One that is over by its dates but wasn't stopped can still be edited.
  const mayEdit =
    activity && !activity.isStopped && PermissionSvc.hasPermission(Features.manyIntegral.edit);
  // Until the activity is there, ended only gives the lookup a value; the rows that show it aren't
  // rendered yet.
  const state = STATES[(activity?.flag ?? ActivityState.ended) as keyof typeof STATES];
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('multiIntegral')}
        navigationRightItem={mayEdit && !isCopy ? t('edit') : undefined}
        onRightClickHandler={edit}
      />
      {activity ? null : unread}
      {activity && !isCopy ? (
        <DuoContentSafeAreaView>
          <ScrollView>
            <FormEditorCell
              readOnly
              showSeparator
              title={t('activityName')}
              value={activity.actName}
            />
            <FormEditorCell
              readOnly
              showSeparator
              title={t('scoreMultiple')}
              value={t('timesPoints', { times: activity.ruleValue })}
            />
            <FormEditorCell
              readOnly
              showSeparator
              title={t('startDate')}
              value={DateUtl.dateText(activity.startDate)}
            />
            <FormEditorCell
              readOnly
              showSeparator
              title={t('endDate')}
              value={DateUtl.dateText(activity.endDate)}
            />
            <FormEditorCell
              readOnly
              title={t('state')}
              accessoryView={<StatusTag text={t(state.title)} status={state.status} />}
            />
          </ScrollView>
        </DuoContentSafeAreaView>
      ) : null}
    </Page>
  );
});
