import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/DateUtl';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { Message } from '../messageApi';
import { openMessage } from '../openMessage';
import { MessageListStore } from './MessageListStore';

/** What the shop and its maker have told the user. */
export const MessageCenterScreen = observer(function MessageCenterScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new MessageListStore());
  const unreadCount = stores.messageCenterStore.unreadMessageCount;

  useEffect(
    () =>
      reaction(
        () => stores.messageCenterStore.unreadMessageCount,
        (now, before) => {
          if (now > before) store.reload().catch(() => undefined);
        },
      ),
    [store],
  );

  function open(message: Message) {
    if (message.unread) store.markRead(message.id).catch(showError);
    openMessage(message);
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('MessageCenterScreen')}
        navigationRightItem={unreadCount ? t('allReded') : undefined}
        onRightClickHandler={() => store.markRead().catch(showError)}
      />
      <DuoContentSafeAreaView style={styles.page}>
        {unreadCount ? (
          <Text style={styles.count}>{t('unreadMessages', { unreadCount })}</Text>
        ) : null}
        <PagedList
          store={store}
          emptyText={t('noMessages')}
          renderItem={({ item }) => <MessageRow message={item} onPress={() => open(item)} />}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

const MessageRow = observer(function MessageRow(props: { message: Message; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, content, createdDate, unread } = props.message;
  return (
    <TouchableOpacity role="button" style={styles.row} onPress={props.onPress}>
      <View style={styles.head}>
        {unread ? <View style={styles.dot} accessibilityLabel={t('unread')} /> : null}
        <Text style={styles.title} numberOfLines={1}>
          {title}
        </Text>
        <Text style={styles.time}>{DateUtl.dateTimeStrV2(createdDate)}</Text>
      </View>
      <Text style={styles.content} numberOfLines={2}>
        {content}
      </Text>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    count: { ...text.caption, paddingHorizontal: 20, paddingVertical: 6 },
    row: {
      minHeight: 86,
      justifyContent: 'center',
      gap: 6,
      paddingHorizontal: 20,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: colors.qk_redColor },
    title: { ...text.name, flex: 1 },
    time: text.caption,
    content: { ...text.body, lineHeight: 20 },
  });
}
