import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { TodoTypeIcon } from '../../components/icons/TodoTypeIcon';
import { List } from '../../components/list/List';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useShopUpdates } from '../../message/useShopUpdates';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { TodoStore } from './TodoStore';

type Group = TodoStore['todoList'][number];

/** What waits to be finished in the shop. */
export const TodoListScreen = observer(function TodoListScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new TodoStore(navigation));
  const { read, list } = useReading(() => store.refresh());
  useWhenBack(read);
  useShopUpdates(read);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('todoCentre')} />
      <List
        data={store.todoList}
        keyExtractor={({ key }: Group) => key}
        contentContainerStyle={styles.content}
        {...list}
        renderItem={({ item }: { item: Group }) => <TodoCard group={item} />}
      />
    </Page>
  );
});

function TodoCard({ group }: { group: Group }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.header}>
        <TodoTypeIcon name={group.iconName} backgroundColor={group.iconBackgroundColor} />
        <Text style={styles.heading}>{t(group.title)}</Text>
      </View>
      {group.data.map(({ title, count, action }) => (
        <TouchableOpacity
          key={title}
          style={styles.row}
          accessibilityRole="button"
          onPress={action}
        >
          <Text style={styles.name}>{`${t(title)} (${count})`}</Text>
          <Text style={styles.button}>{t('toComplete')}</Text>
        </TouchableOpacity>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { padding: 12 },
    card: {
      marginBottom: 12,
      paddingHorizontal: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: { height: 48, flexDirection: 'row', alignItems: 'center', gap: 8 },
    heading: text.heading,
    row: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    name: { ...text.value, flex: 1 },
    button: {
      ...text.note,
      paddingHorizontal: 12,
      paddingVertical: 4,
      borderWidth: 1,
      borderRadius: 14,
      color: colors.qk_secondaryInfoColor,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
  });
}
