/*
 * Shows the first jobs of a shop as cards of tiles, each with a tick for what is done. The lists
 * come from the shared NewbieTaskManager; as long as it has none, an empty view with a reload
 * takes their place. Group counts the tasks for its heading, Tasks lays them out in two columns,
 * and TaskItemView opens one through openNewbieTask. The compulsory tasks are counted as one group
 * but drawn under the sub headings that splitCompulsoryBySubGroup gives them. The ways to receive
 * customers follow below, without a count.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import {
  isTaskDone,
  type NewbieTask,
  NewbieTaskManager,
} from '../../components/guide/newbie/NewbieTaskManager';
import { ReceiveCustFuncView } from '../../components/guide/ReceiveCustFuncView';
import { Tick } from '../../components/icons/Tick';
import { EmptyView } from '../../components/list/EmptyView';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { FittingText } from '../../platform/FittingText';
import { openNewbieTask } from './openNewbieTask';
import { splitCompulsoryBySubGroup } from './splitCompulsoryBySubGroup';

/**
 * A second line for a few tasks, found by their code. Any other code gives undefined, and its tile
 * then shows the title alone.
 */
const SUBTITLES: Partial<Record<string, TextKey>> = {
  usePurScan: 'newbieTaskSubtitle_usePurScan',
  useImageScan: 'newbieTaskSubtitle_useImageScan',
};

/** All first jobs of a new shop, and what is done of them. */
export const NewbieTaskScreen = observer(function NewbieTaskScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const manager = NewbieTaskManager.shared();
  // Falsy until the tasks are there, which decides between the lists and the empty view. Since it
  // is read in the observer, a successful reload brings the lists without any state in this
  // component.
  const { newbieTasks } = manager;
  // loadTasks is handed over without its manager, so it has to work without being called on it.
  // The catch turns a failed load into a message, and the empty view stays for another try.
  const reload = () => withLoading(manager.loadTasks).catch(showError);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('newbieTasks')} />
      <DuoContentSafeAreaView>
        {newbieTasks ? (
          <ScrollView contentContainerStyle={styles.content}>
            <Group title="newbieMustSetProgress" tasks={newbieTasks.mustSet}>
              <Tasks tasks={newbieTasks.mustSet} />
            </Group>
            <Group title="newbieMustLearnProgress" tasks={newbieTasks.compulsory}>
              {splitCompulsoryBySubGroup(newbieTasks.compulsory).map(({ title, items }) => (
                <View key={title} style={styles.subGroup}>
                  <Text style={styles.subTitle}>{t(title)}</Text>
                  <Tasks tasks={items} />
                </View>
              ))}
            </Group>
            <View style={styles.ways}>
              {newbieTasks.marketReceiveCustFunc.map((item) => (
                <View key={item.code} style={styles.way}>
                  <ReceiveCustFuncView item={item} />
                </View>
              ))}
            </View>
          </ScrollView>
        ) : (
          <EmptyView containReload onReloadHandler={reload} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The tasks to count and the content to draw come separately, so that a group can arrange its
 * tasks under sub headings and still have one total.
 */
interface GroupProps {
  /** Says how many are done. */
  title: TextKey;
  /**
   * Used for the numbers in the heading only; the children draw the tiles.
   */
  tasks: NewbieTask[];
  children: ReactNode;
}

/**
 * With five tasks of which two are done, the heading's text gets done 2 and total 5. The title
 * must therefore be a text that takes both values.
 */
function Group({ title, tasks, children }: GroupProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // An empty group leaves no card and no count of 0 out of 0. The return stands after the hook,
  // because React needs the same hooks in each render, even when the list fills later.
  if (!tasks.length) return null;
  const done = tasks.filter(isTaskDone).length;
  return (
    <View style={styles.card}>
      <Text role="heading" style={styles.title}>
        {t(title, { done, total: tasks.length })}
      </Text>
      {children}
    </View>
  );
}

/**
 * Two tiles stand side by side, as each takes half the width and the row wraps. With an odd number
 * the last one stands alone on the left. The code is the React key, so it may occur only once in a
 * list.
 */
function Tasks({ tasks }: { tasks: NewbieTask[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.rows}>
      {tasks.map((task) => (
        <TaskItemView key={task.code} task={task} />
      ))}
    </View>
  );
}

/**
 * The whole tile is the button. The checked state for screen readers and the visible tick both
 * come from isTaskDone, so they can't differ. A task that is done can still be pressed and gone
 * through again.
 */
function TaskItemView({ task }: { task: NewbieTask }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { code, title } = task;
  const subtitle = SUBTITLES[code];
  return (
    <View style={styles.half}>
      <DebouncedTouchable
        accessibilityRole="button"
        aria-checked={isTaskDone(task)}
        style={styles.task}
        onPress={() => openNewbieTask(code)}
      >
        <View style={styles.words}>
          <FittingText numberOfLines={3} style={styles.name}>
            {title}
          </FittingText>
          {subtitle ? (
            <FittingText numberOfLines={4} style={styles.note}>
              {t(subtitle)}
            </FittingText>
          ) : null}
        </View>
        <Tick isOn={isTaskDone(task)} />
      </DebouncedTouchable>
    </View>
  );
}

/**
 * The spacing of the tiles depends on several numbers together. Each tile pads 5 at both sides,
 * which makes 10 between two, and the row's margin of -5 lets the outer tiles end flush with the
 * heading. Below, the tile's 10 and the card's 6 add up to 16, the padding that the card has on
 * its other sides. Change one of them and the others have to follow.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { width: '100%', maxWidth: 800, alignSelf: 'center', gap: 12, padding: 12 },
    card: {
      gap: 12,
      padding: 16,
      paddingBottom: 6,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.heading,
    subGroup: { gap: 8 },
    subTitle: text.note,
    rows: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -5 },
    half: { width: '50%', paddingHorizontal: 5, paddingBottom: 10 },
    task: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 12,
      paddingVertical: 6,
      borderRadius: 8,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_popBorderColor,
    },
    ways: { flexDirection: 'row', flexWrap: 'wrap', marginLeft: -12 },
    way: { width: '50%' },
    words: { flex: 1, gap: 2 },
    name: text.value,
    note: text.caption,
  });
}
