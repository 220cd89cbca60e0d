/*
 * Draws a page with two sections: templates that can be pressed and runs that can only be read.
 * Both come from constants in this module, so the title passed in changes the heading of the page
 * and nothing below it. Choosing a template hands its instruction to the parent, and the view
 * itself neither sends anything nor closes.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { palette } from '../../chat/palette';
import { TaskPage } from './TaskPage';

/** What the agent is told for each, in its own language. */
const TEMPLATES = [
  {
    title: '经营日报推送',
    instruction: '定时任务，【每天18:00】执行【每日经营简报】，生成日报推送给我。',
  },
  {
    title: '昨日销售复盘',
    instruction: '定时任务，【每天09:00】执行【销售复盘】，生成报告推送给我。',
  },
  {
    title: '监控畅销款缺货风险',
    instruction: '每24小时检查一次店铺畅销款库存状态，根据销售情况分析，有缺货风险时提醒我。',
  },
];

/**
 * The id is the React key of a row and isn't shown, so it must be unique in the list; the rows
 * appear in the order written here.
 */
const EXAMPLE_RUNS = [
  { id: '0831', title: '0831经营日报', time: '26-08-31 18:00' },
  { id: '0830', title: '0830经营日报', time: '26-08-30 18:00' },
  { id: '0829', title: '0829经营日报', time: '26-08-29 18:00' },
];

/**
 * onChooseTemplate receives the full instruction, not the template's title, so the parent can use
 * it without a lookup.
 */
interface Props {
  title: string;
  onChooseTemplate: (instruction: string) => void;
  onClose: () => void;
}

/** A task that is done again and again: what it can be, and when it was done. */
export function TaskDetailView({ title, onChooseTemplate, onClose }: Props) {
  // Template rows are Touchables with the role of a button, while runs are plain Views in the same
  // row style: they look alike, but only the first respond.
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TaskPage title={title} onClose={onClose}>
      <Text style={styles.heading}>{t('assistantTaskTemplates')}</Text>
      {TEMPLATES.map((template) => (
        <Touchable
          key={template.title}
          role="button"
          style={styles.row}
          onPress={() => onChooseTemplate(template.instruction)}
        >
          <Text style={styles.title}>{template.title}</Text>
          <Text style={styles.text}>{template.instruction}</Text>
        </Touchable>
      ))}
      <Text style={styles.heading}>{t('assistantTaskRuns')}</Text>
      {EXAMPLE_RUNS.map((run) => (
        <View key={run.id} style={styles.row}>
          <Text style={styles.title}>{run.title}</Text>
          <Text style={styles.text}>{run.time}</Text>
        </View>
      ))}
    </TaskPage>
  );
}

/**
 * Headings have no background and a fainter colour, which sets them apart from the rows on their
 * panels. Line height scales along with font size, so that larger text doesn't run into the next
 * line.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  return StyleSheet.create({
    heading: { marginTop: 4, fontSize: size(13), color: colors.textTertiary },
    row: { gap: 4, padding: 14, borderRadius: 12, backgroundColor: colors.panel },
    title: { fontSize: size(15), fontWeight: '500', color: colors.text },
    text: { fontSize: size(13), lineHeight: size(19), color: colors.textSecondary },
  });
}
