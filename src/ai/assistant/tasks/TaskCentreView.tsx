/*
 * Shows two lists of tasks under two tabs, one at a time. The chosen tab is the only state kept
 * here; tasks come in as props, and each press goes back to the parent, with the task or its title
 * bound in. An empty list gives way to a note.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { palette } from '../../chat/palette';
import { SystemNote } from '../../chat/SystemNote';
import { BackgroundTaskCard, ScheduledTaskCard } from './TaskCard';
import { TaskPage } from './TaskPage';
import type { ScheduledTask, Task } from './taskTypes';

/**
 * The tab doesn't know whether it is chosen; the parent tells it through isActive, so two tabs
 * can't disagree.
 */
interface TabProps {
  label: string;
  isActive: boolean;
  onPress: () => void;
}

/**
 * The bar is drawn for an inactive tab too, only without colour, so the label keeps its place when
 * the choice changes.
 */
export function TaskTab({ label, isActive, onPress }: TabProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable role="tab" aria-selected={isActive} style={styles.tab} onPress={onPress}>
      <Text style={[styles.label, isActive && styles.active]}>{label}</Text>
      <View style={[styles.bar, isActive && styles.activeBar]} />
    </Touchable>
  );
}

/**
 * onOpen gets a title only, while onCancel and onToggle get the whole task. Titles also serve as
 * React keys: scheduled tasks need titles that differ, and background tasks need a title and start
 * that differ together.
 */
interface Props {
  background: Task[];
  scheduled: ScheduledTask[];
  onOpen: (title: string) => void;
  onCancel: (task: Task) => void;
  onToggle: (task: ScheduledTask) => void;
  onClose: () => void;
}

/** What the agent works on, and what it does again and again. */
export function TaskCentreView(props: Props) {
  const { background, scheduled, onOpen, onCancel, onToggle, onClose } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Starts with the background tasks whenever the view is mounted; the choice is lost when it
  // unmounts.
  const [isScheduled, setScheduled] = useState(false);
  // Serves only to tell whether the chosen list is empty. The lists are drawn separately below,
  // since their tasks differ in type and need different cards.
  const shown = isScheduled ? scheduled : background;
  return (
    <TaskPage title={t('assistantTasks')} onClose={onClose}>
      <View role="tablist" style={styles.tabs}>
        <TaskTab
          label={t('assistantBackgroundTasks')}
          isActive={!isScheduled}
          onPress={() => setScheduled(false)}
        />
        <TaskTab
          label={t('assistantScheduledTasks')}
          isActive={isScheduled}
          onPress={() => setScheduled(true)}
        />
      </View>
      {!shown.length && <SystemNote text={t('assistantNoTasks')} />}
      {!isScheduled &&
        background.map((task) => (
          <BackgroundTaskCard
            key={task.title + task.startedAt}
            task={task}
            onOpen={() => onOpen(task.title)}
            onCancel={() => onCancel(task)}
          />
        ))}
      {isScheduled &&
        scheduled.map((task) => (
          <ScheduledTaskCard
            key={task.title}
            task={task}
            onOpen={() => onOpen(task.title)}
            onToggle={() => onToggle(task)}
          />
        ))}
    </TaskPage>
  );
}

/**
 * TaskTab and the view both use these styles. The active ones add colour and weight on top of the
 * base, so they come second in the array.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  return StyleSheet.create({
    tabs: { flexDirection: 'row', gap: 24 },
    tab: { alignItems: 'center', gap: 6 },
    label: { fontSize: ScreenScale.fontSize(15), color: colors.textSecondary },
    active: { fontWeight: '600', color: colors.text },
    bar: { width: 20, height: 3, borderRadius: 2 },
    activeBar: { backgroundColor: colors.primary },
  });
}
