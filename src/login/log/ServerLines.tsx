/*
 * Measures how long each server takes to answer and shows the times by group. The effect fills the
 * store's groups and starts the measurements of all lines together; each writes its own time into
 * the store, so the rows fill in one after another. When all have ended, isDone turns the lines
 * still without a time from measuring to unanswered.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { LineTestStore } from '../../net/LineTestStore';
import { sdnSvc } from '../../net/sdnSvc';

/**
 * A line that doesn't answer gets no time, and the list tells it by that.
 */
async function measure(store: LineTestStore, code: string, lineUrl: string) {
  const start = performance.now();
  if (!(await sdnSvc.answers(lineUrl))) return;
  // At least 1, because the list takes 0 for a missing time: 0.3 ms rounds to 0 and is stored as
  // 1.
  const times = Math.max(1, Math.round(performance.now() - start));
  // What follows an await is outside any action, so the change needs one of its own.
  runInAction(() => store.setTimes(lineUrl, code, times));
}

/** How fast each server answers from here. */
export const ServerLines = observer(function ServerLines() {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new LineTestStore());
  const [isDone, setIsDone] = useState(false);

  useEffect(() => {
    // Has to come first: the next statement reads the groups without waiting for anything.
    store.loadLineGroups();
    const lines = store.lineGroups.flatMap(({ code, lineList }) =>
      lineList.map(({ lineUrl }) => measure(store, code, lineUrl)),
    );
    Promise.all(lines).then(() => setIsDone(true));
  }, [store]);

  return (
    <View style={styles.card}>
      {store.lineGroups.map(({ name, lineList }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two groups may have the same name
        <View key={index} style={styles.group}>
          <Text style={styles.name}>{name}</Text>
          {lineList.map(({ lineUrl, times, isUse }) => (
            <View key={lineUrl} style={styles.line}>
              <Text numberOfLines={1} style={styles.url}>
                {lineUrl}
                {isUse && ` · ${t('inUse')}`}
              </Text>
              <Text style={{ color: times || !isDone ? colors.qk_greenColor : colors.qk_redColor }}>
                {times ? `${times} ms` : t(isDone ? 'noAnswer' : 'measuring')}
              </Text>
            </View>
          ))}
        </View>
      ))}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    group: { paddingVertical: 8, gap: 4 },
    name: text.value,
    line: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
    url: { ...text.note, flex: 1 },
  });
}
