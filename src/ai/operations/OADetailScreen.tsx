import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { pushMessageCenter, SUGGESTION } from '../../message/pushMessageCenter';
import {
  getMainTypeBySubType,
  MessageMainType,
  MessageSubTypes,
} from '../../message/suggestionKinds';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MessageCell } from './MessageCell';
import { OAContext } from './OAContext';
import { OADetailStore } from './OADetailStore';
import { OAStore } from './OAStore';
import { OwnShop } from './OwnShop';
import { TabBar } from './TabBar';

interface Params {
  type?: MessageMainType;
}

const kindsOf = (type: MessageMainType) =>
  MessageSubTypes.filter(
    (kind) => type === MessageMainType.ALL || getMainTypeBySubType(kind) === type,
  ).join();

/** What the operations assistant proposes each day. A message names its page as a screen in this one. */
export const OADetailScreen = observer(function OADetailScreen({
  navigation,
  route,
}: ScreenProps<{ params?: Params } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const wanted = route.params?.params?.type;
  const [store] = useState(() => new OAStore(wanted));
  const context = useMemo(() => ({ store }), [store]);
  const { currSelMainType } = store;

  useEffect(() => {
    if (wanted) store.setCurrSelMainType(wanted);
  }, [store, wanted]);

  useEffect(() => {
    const load = () => store.load().catch(() => undefined);
    load();
    const pushed = pushMessageCenter.addObserver(load, SUGGESTION);
    const stopFollowing = navigation.addListener('focus', load);
    return () => {
      pushMessageCenter.removeObserver(pushed);
      stopFollowing();
    };
  }, [navigation, store]);

  return (
    <OAContext value={context}>
      <View style={styles.page}>
        <NavigationHeaderWithRoute navigationTitleItem={t('operationsAssistant')} />
        <DuoContentSafeAreaView style={styles.page}>
          <TabBar style={styles.tabs} />
          <OwnShop />
          <Feed key={currSelMainType} type={currSelMainType} navigation={navigation} />
        </DuoContentSafeAreaView>
      </View>
    </OAContext>
  );
});

interface FeedProps extends Pick<ScreenProps, 'navigation'> {
  type: MessageMainType;
}

const Feed = observer(function Feed({ type, navigation }: FeedProps) {
  const [store] = useState(() => new OADetailStore(kindsOf(type)));
  const { dataSource } = store;

  useEffect(() => store.follow(), [store]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that comes is shown
  useEffect(() => {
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
      emptyText={t('noSuggestions')}
      renderItem={renderItem}
    />
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    tabs: { marginVertical: 10 },
  });
}
