import { observer } from 'mobx-react-lite';
import { Children, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { writtenDays } from '../../core/texts/writtenDay';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { refuseWhileEditedBeside } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActGroupFlag, type ActivityRecord } from './ActivityApi';
import { ActivityListStore } from './ActivityListStore';
import { ActivityStateTag } from './ActivityStateTag';
import { type ActivityKind, isOurs, shopOf, shopsOf } from './activityKinds';
import { ActivityType, readRule } from './activityRule';
import { openGuide } from './openGuide';
import { stepText } from './stepText';

const TABS: [group: ActGroupFlag, title: TextKey][] = [
  [ActGroupFlag.inProgress, 'activityInProgress'],
  [ActGroupFlag.notStarted, 'activityNotStarted'],
  [ActGroupFlag.ended, 'alreadyEnd'],
];

const isOver = ({ groupFlag }: ActivityRecord) => groupFlag === ActGroupFlag.ended;

/** Of 50 steps a card shows the first ones. */
const MOST_TAGS = 6;

/** The activities of one kind, from which one is opened, copied or ended. */
export const ActivityListPage = observer(function ActivityListPage(
  props: ScreenProps & { kind: ActivityKind },
) {
  const { navigation, route, kind } = props;
  const [store] = useState(() => new ActivityListStore(kind));
  const reload = () => store.reload().catch(showError);
  const search = (text: string) => {
    store.setSearchToken(text);
    reload();
  };
  const isFullReduction = kind.type === ActivityType.fullReduction;

  useEffect(() => {
    const renew = () => store.reload().catch(showError);
    return EventBus.on(kind.updated, renew);
  }, [store, kind]);

  const open = (params: object) => navigation.navigate(kind.editor, params);

  function add() {
    if (!PermissionSvc.hasPermissionAndShowMessage(kind.add)) return;
    if (!isFullReduction) return open({ type: 'create' });
    const options = [t('fullAmountDisc'), t('fullNumberDisc')];
    ActionSheet.showActionSheetWithOptions({ options }, (index) => {
      if (index >= 0) open({ type: 'create', condition: index ? 'num' : 'money' });
    });
  }

  function copy({ id }: ActivityRecord) {
    if (PermissionSvc.hasPermissionAndShowMessage(kind.add)) open({ actId: id, type: 'create' });
  }

  async function end({ id, groupFlag }: ActivityRecord) {
    if (!PermissionSvc.hasPermissionAndShowMessage(kind.edit)) return;
    if (refuseWhileEditedBeside(route.key)) return;
    const question = groupFlag === ActGroupFlag.inProgress ? 'endInProgress' : 'endBeforeStart';
    if (!(await asyncConfirmAlert({ message: t(question), showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.end(id));
      Toast.show(t('operateSuccess'));
      // The activity may be open beside the list.
      EventBus.emit(kind.updated);
    } catch (error) {
      showError(error);
    }
  }

  const renderActivity = ({ item }: { item: ActivityRecord }) => (
    <ActItemView
      activity={item}
      kind={kind}
      onPress={() => open({ actId: item.id, type: 'query' })}
    >
      {isOver(item) ? <OptionButton title={t('copyActivity')} onPress={() => copy(item)} /> : null}
      {isFullReduction && !isOver(item) ? (
        <OptionButton
          title={t('share')}
          onPress={() => navigation.navigate('ShareFRScreen', { id: item.id })}
        />
      ) : null}
      {isOurs(item, kind) && !isOver(item) ? (
        <OptionButton title={t('endActivity')} onPress={() => end(item)} />
      ) : null}
    </ActItemView>
  );

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(kind.title)}
        showHintIcon={hasMakerPages()}
        hintIconClick={() => openGuide(kind.guide)}
        navigationRightItem={t('add')}
        onRightClickHandler={add}
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={TABS.map(([key, title]) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={TABS.findIndex(([group]) => group === store.groupFlag)}
          onTabItemClick={(index) => {
            store.setGroupFlag(TABS[index][0]);
            reload();
          }}
        />
        <SearchView
          hint={t('searchByAct')}
          historyKey="ActivityList"
          defaultValue={store.searchToken}
          onTextChange={search}
        />
        <PagedList
          store={store}
          renderItem={renderActivity}
          emptyText={t('noActivities')}
          ItemSeparatorComponent={undefined}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface ItemProps {
  activity: ActivityRecord;
  kind: ActivityKind;
  onPress: () => void;
  children: React.ReactNode;
}

function ActItemView({ activity, kind, onPress, children }: ItemProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const rule = readRule(kind.type, activity);
  const hidden = rule.steps.length - MOST_TAGS;
  const shops = listed(shopsOf(activity).map((shop) => shopOf(shop).name));
  return (
    <View style={styles.card}>
      <Touchable style={styles.content} accessibilityRole="button" onPress={onPress}>
        <View style={styles.head}>
          <Text style={styles.name} numberOfLines={2}>
            {activity.actName}
          </Text>
          <ActivityStateTag groupFlag={activity.groupFlag} />
        </View>
        <View style={styles.rules}>
          {rule.steps.slice(0, MOST_TAGS).map((step) => (
            <Text key={step.num} style={styles.rule}>
              {stepText(kind.type, rule, step)}
            </Text>
          ))}
          {hidden > 0 ? <Text style={styles.rule}>{`+${hidden}`}</Text> : null}
          {activity.spuNum ? (
            <Text style={styles.rule}>{t('discountedStyles', { count: activity.spuNum })}</Text>
          ) : null}
        </View>
        <Text style={styles.period}>{writtenDays(activity.startDate, activity.endDate)}</Text>
        {stores.commonStore.shops.length > 1 ? (
          <Text style={styles.period}>{shops || t('allShops')}</Text>
        ) : null}
      </Touchable>
      {Children.toArray(children).length ? <View style={styles.options}>{children}</View> : null}
    </View>
  );
}

function OptionButton({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.option} hitSlop={10} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.optionText}>{title}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginTop: 10,
      padding: 14,
      gap: 12,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { gap: 10 },
    head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    name: { ...text.heading, flex: 1 },
    rules: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    rule: text.tag,
    period: text.note,
    options: { flexDirection: 'row', justifyContent: 'flex-end', gap: 12 },
    option: {
      minWidth: 56,
      height: 30,
      paddingHorizontal: 10,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderRadius: 15,
      borderColor: colors.qk_primarySeparatorColor,
    },
    optionText: text.body,
  });
}
