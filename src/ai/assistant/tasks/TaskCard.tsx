/*
 * Draws the cards for tasks: one for a task's result, a pressable wrapper of it for the task
 * centre, and one for repeated tasks with a switch. All of them only show what they are given and
 * report presses through callbacks, so a card changes when its parent passes a changed task. The
 * two that draw their own content share one set of styles.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { AssistantSvg } from '../../chat/AssistantSvg';
import { palette } from '../../chat/palette';
import { pictures } from '../../chat/pictures';
import { SmallButton } from './SmallButton';
import type { ScheduledTask, Task } from './taskTypes';

/**
 * Which callbacks can fire depends on the status: onCancel while the task runs, onShare and onCopy
 * afterwards.
 */
interface TaskProps {
  task: Task;
  onCancel: () => void;
  onShare: () => void;
  onCopy: () => void;
}

/** What became of a task that was asked for in the talk. */
export function TaskResultCard({ task, onCancel, onShare, onCopy }: TaskProps) {
  // Kept in a variable because the loading picture takes its colour as a prop and so needs the
  // palette outside the styles.
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { title, status, startedAt, finishedAt, estimate } = task;
  // Every status other than "running" is drawn as done, with the end time and the share and copy
  // buttons. The estimate and the loading picture appear only while it runs.
  const isRunning = status === 'running';
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text style={[styles.tag, !isRunning && styles.done]}>
          {t(isRunning ? 'assistantTaskRunning' : 'assistantTaskDone')}
        </Text>
      </View>
      <View style={styles.line}>
        <View style={styles.times}>
          <Text style={styles.text}>{t('assistantTaskStart', { time: startedAt })}</Text>
          {isRunning ? (
            <Text style={styles.estimate}>{estimate}</Text>
          ) : (
            <Text style={styles.text}>{t('assistantTaskEnd', { time: finishedAt })}</Text>
          )}
        </View>
        {isRunning && (
          <AssistantSvg source={pictures.loading} size={32} color={palette(theme).primary} />
        )}
      </View>
      <View style={styles.buttons}>
        {isRunning ? (
          <SmallButton label={t('assistantTaskCancel')} onPress={onCancel} />
        ) : (
          <>
            <SmallButton label={t('assistantTaskShare')} onPress={onShare} />
            <SmallButton primary label={t('assistantTaskCopyLink')} onPress={onCopy} />
          </>
        )}
      </View>
    </View>
  );
}

/**
 * There is no share or copy here: both of those buttons call onOpen, just as a press on the card
 * does. Only cancelling has its own way out.
 */
interface BackgroundProps {
  task: Task;
  onOpen: () => void;
  onCancel: () => void;
}

/** The same in the task centre, where all of it leads to the task. */
export function BackgroundTaskCard({ task, onOpen, onCancel }: BackgroundProps) {
  // A task without an end time shows its start in that place, so the line isn't left blank. The
  // value goes into a copy, and the caller's task stays unchanged.
  const finishedAt = task.finishedAt || task.startedAt;
  return (
    <Touchable onPress={onOpen}>
      <TaskResultCard
        task={{ ...task, finishedAt }}
        onCancel={onCancel}
        onShare={onOpen}
        onCopy={onOpen}
      />
    </Touchable>
  );
}

/**
 * onToggle carries no new value; the parent works it out from the task it holds.
 */
interface ScheduledProps {
  task: ScheduledTask;
  onOpen: () => void;
  onToggle: () => void;
}

/** What the agent does again and again. */
export function ScheduledTaskCard({ task, onOpen, onToggle }: ScheduledProps) {
  // The text, the edit button and the details button all lead to onOpen. The switch sits beside
  // the pressable text rather than inside it, so that toggling doesn't open the task.
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, description, isEnabled } = task;
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <Touchable role="button" style={styles.times} onPress={onOpen}>
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.text}>{description}</Text>
        </Touchable>
        <Touchable
          accessibilityRole="switch"
          aria-checked={isEnabled}
          aria-label={title}
          hitSlop={8}
          style={[styles.track, isEnabled && styles.on]}
          onPress={onToggle}
        >
          <View style={styles.thumb} />
        </Touchable>
      </View>
      <View style={styles.buttons}>
        <SmallButton label={t('edit')} onPress={onOpen} />
        <SmallButton primary label={t('assistantTaskDetails')} onPress={onOpen} />
      </View>
    </View>
  );
}

/**
 * State styles such as done and on hold only what differs and must follow their base style in the
 * array. The tag needs overflow hidden for its rounded corners to clip the background of a Text on
 * iOS.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  // The function is called without ScreenScale before it, so it must not depend on "this". Font
  // sizes and line heights both pass through it and so scale together.
  const size = ScreenScale.fontSize;
  // The switch moves by alignment alone: 44 wide less 3 of padding on each side leaves 38, so the
  // thumb of 20 travels 18 between flex-start and flex-end. In height, 26 less 6 fits the thumb
  // exactly.
  return StyleSheet.create({
    card: {
      gap: 10,
      padding: 14,
      borderRadius: 12,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.panelBorder,
      backgroundColor: colors.panel,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    times: { flex: 1, gap: 4 },
    title: { flex: 1, fontSize: size(15), fontWeight: '600', color: colors.text },
    tag: {
      paddingHorizontal: 8,
      paddingVertical: 2,
      borderRadius: 8,
      overflow: 'hidden',
      fontSize: size(12),
      color: colors.onPrimarySoft,
      backgroundColor: colors.primarySoft,
    },
    done: { color: colors.success, backgroundColor: colors.fillSoft },
    text: { fontSize: size(13), lineHeight: size(19), color: colors.textSecondary },
    estimate: { fontSize: size(13), fontWeight: '600', color: colors.primary },
    buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
    track: {
      width: 44,
      height: 26,
      padding: 3,
      borderRadius: 13,
      alignItems: 'flex-start',
      backgroundColor: colors.border,
    },
    on: { alignItems: 'flex-end', backgroundColor: colors.bubbleUser },
    thumb: { width: 20, height: 20, borderRadius: 10, backgroundColor: colors.bubbleUserText },
  });
}
