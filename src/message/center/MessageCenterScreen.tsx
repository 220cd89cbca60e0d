/*
 * Shows three tabs, messages, tasks and exports, each a CentreList over a store that lives as long
 * as the screen. The unread count is synchronised on opening and on each focus; when it changes,
 * the mounted lists renew themselves. Pressing a message marks it read and opens it. A tab's list
 * is first mounted when the tab is chosen, and from then on only hidden.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Message } from '../messageApi';
import { openMessage } from '../openMessage';
import { CentreList } from './CentreList';
import { MessageListStore } from './MessageListStore';
import { MessageRow } from './MessageRow';
import { TaskListStore } from './TaskListStore';
import { TaskRow } from './TaskRow';

/** What the shop, its people and its maker have told the user, and what the server does for the shop. */
export const MessageCenterScreen = observer(function MessageCenterScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Created within useState, so that a new render doesn't replace a store and lose its rows.
  const [messages] = useState(() => new MessageListStore());
  const [tasks] = useState(() => new TaskListStore());
  const [exports] = useState(() => new TaskListStore('EXPORT'));
  const [tab, setTab] = useState(0);
  // The tabs chosen so far. The task lists are built only for these, so nothing is mounted for a
  // tab nobody has opened.
  const [seen, setSeen] = useState([0]);
  const unreadCount = stores.messageCenterStore.unreadMessageCount;

  const isClosed = useRef(false);
  useEffect(() => {
    const count = () => stores.messageCenterStore.syncUnreadMessageCount().catch(() => undefined);
    // Set back here because the cleanup leaves it true, and the effect may run again on the same
    // screen.
    isClosed.current = false;
    count();
    const stop = navigation.addListener('focus', count);
    return () => {
      isClosed.current = true;
      stop();
    };
  }, [navigation]);

  // An answer may come after the user has left; its failure would then pop up over another page.
  const tellFailure = (error: unknown) => isClosed.current || showError(error);

  function open(message: Message) {
    // Not awaited: the message opens at once, and a failure to mark it is told when it comes.
    if (message.unread) messages.markRead(message).catch(tellFailure);
    openMessage(message);
  }

  function show(index: number) {
    setTab(index);
    // An index may be added twice, which does no harm, as the list is only asked whether it
    // includes one.
    setSeen([...seen, index]);
  }

  // Both the visibility and the text for an empty list hang on the tab's index.
  const pageOf = (index: number) => ({ isShown: tab === index, emptyText: t(EMPTY[index]) });
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('MessageCenterScreen')}
        navigationRightItem={unreadCount && tab === 0 ? t('allRead') : undefined}
        onRightClickHandler={() => messages.markAllRead().catch(tellFailure)}
      />
      <DuoContentSafeAreaView>
        {unreadCount ? (
          <Text style={styles.count}>{t('unreadMessages', { unreadCount })}</Text>
        ) : null}
        <TabsView
          items={TABS.map((title) => ({ key: title, item: { title: t(title) } }))}
          activeItemIndex={tab}
          onTabItemClick={show}
        />
        <CentreList
          {...pageOf(0)}
          store={messages}
          renderItem={({ item }) => <MessageRow message={item} onPress={open} />}
        />
        {[tasks, exports].map((store, index) =>
          seen.includes(index + 1) ? (
            <CentreList
              {...pageOf(index + 1)}
              key={TABS[index + 1]}
              store={store}
              renderItem={({ item }) => <TaskRow task={item} />}
            />
          ) : null,
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The order here, in EMPTY and in the lists above must agree: 0 is messages, 1 tasks, 2 exports.
 * The tasks and exports are mapped from 0, hence the index + 1 there.
 */
const TABS = ['messageTab', 'taskTab', 'exportTab'] as const;
const EMPTY = ['noMessages', 'noTasks', 'noExports'] as const;

function getStyles(theme: Theme) {
  return StyleSheet.create({
    count: { ...texts(theme).caption, paddingHorizontal: 20, paddingVertical: 6 },
  });
}
