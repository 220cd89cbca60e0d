/*
 * Shows the assistant's messages under tabs, one head at a time. SuggestionHeadsStore holds the
 * open head and reaches the tabs through context, while Feed gets the head as its key and its
 * type. A change of head thus mounts a new Feed with a list store of its own. Unread counts are
 * loaded apart from the list, in a store shared by the whole app.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { pushMessageCenter, SUGGESTION } from '../../message/pushMessageCenter';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MessageCell } from './MessageCell';
import { OwnShop } from './OwnShop';
import { SuggestionFeedStore } from './SuggestionFeedStore';
import { SuggestionHeadsContext } from './SuggestionHeadsContext';
import { SuggestionHeadsStore } from './SuggestionHeadsStore';
import { headOf, SuggestionHead, suggestionKinds } from './suggestionKinds';
import { TabBar } from './TabBar';
import { mayOrder, openWhatToOrder } from './whatToOrder';

/**
 * Arrives one level down, as route.params.params, because the message addresses a screen nested in
 * this one. Without a type the heads store gets undefined.
 */
interface Params {
  type?: SuggestionHead;
}

/**
 * Joins the matching kinds with commas into one string, which the feed store takes as its filter.
 * ALL lets each kind through; another head keeps just the kinds that headOf assigns to it.
 */
const kindsOf = (type: SuggestionHead) =>
  suggestionKinds.filter((kind) => type === SuggestionHead.ALL || headOf(kind) === type).join();

/** What the operations assistant proposes each day. A message names its page as a screen in this one. */
export const OADetailScreen = observer(function OADetailScreen({
  navigation,
  route,
}: ScreenProps<{ params?: Params } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const wanted = route.params?.params?.type;
  // The initializer runs on the first render only, so a head that arrives later has to come in
  // through the effect below.
  const [store] = useState(() => new SuggestionHeadsStore(wanted));
  const context = useMemo(() => ({ store }), [store]);
  const { openHead } = store;

  // A message opened while this screen is already mounted changes the route's parameters; this
  // moves the tabs to its head. Without a wanted head the open one stays.
  useEffect(() => {
    if (wanted) store.open(wanted);
  }, [store, wanted]);

  // Counts are loaded on opening, with each pushed suggestion and whenever the screen gets the
  // focus again. Both subscriptions must be ended on leaving, or load would go on being called for
  // a closed screen.
  useEffect(() => {
    const load = () => stores.unreadSuggestions.load();
    load();
    const pushed = pushMessageCenter.addObserver(load, SUGGESTION);
    const stopFollowing = navigation.addListener('focus', load);
    return () => {
      pushMessageCenter.removeObserver(pushed);
      stopFollowing();
    };
  }, [navigation]);

  return (
    <SuggestionHeadsContext value={context}>
      <Page>
        <NavigationHeaderWithRoute navigationTitleItem={t('operationsAssistant')} />
        <DuoContentSafeAreaView>
          <TabBar style={styles.tabs} />
          <OwnShop />
          <Feed key={openHead} type={openHead} navigation={navigation} />
        </DuoContentSafeAreaView>
      </Page>
    </SuggestionHeadsContext>
  );
});

interface FeedProps extends Pick<ScreenProps, 'navigation'> {
  type: SuggestionHead;
}

const Feed = observer(function Feed({ type, navigation }: FeedProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The type is read just once here. That is enough because the key on Feed remounts it for
  // another head; without the key the old head's messages would stay.
  const [store] = useState(() => new SuggestionFeedStore(kindsOf(type)));
  const { dataSource } = store;

  // What follow() returns is passed on to React as the effect's cleanup, so the arrow must keep
  // returning it.
  useEffect(() => store.follow(), [store]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that comes is shown
  useEffect(() => {
    // dataSource isn't used in the call but has to stay a dependency: it makes the effect run
    // again when another page or a reload replaces the list.
    store.markSeen();
  }, [store, dataSource]);

  const renderItem = useCallback(
    ({ item }: { item: (typeof dataSource)[0] }) => (
      <MessageCell message={item} navigation={navigation} />
    ),
    [navigation],
  );
  return (
    <PagedList
      store={store}
      estimatedItemSize={130}
      ItemSeparatorComponent={undefined}
      emptyText={
        <>
          <Text>{`${t('noSuggestions')}\n`}</Text>
          {mayOrder() ? (
            <Text role="button" style={styles.link} onPress={() => openWhatToOrder(navigation)}>
              {t('replenishSuggestions')}
            </Text>
          ) : null}
        </>
      }
      renderItem={renderItem}
    />
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    link: texts(theme).link,

    tabs: { marginVertical: 10 },
  });
}
