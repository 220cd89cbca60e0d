/*
 * Draws the page a user sees after finishing a first job: praise, the name of what was learned,
 * the progress so far, a button back and a link to what comes next. The task's name arrives with
 * the route, while the counts and the next task are read from the shared NewbieTaskManager during
 * render. As an observer, the component draws itself again when an observable it has read there
 * changes. The link hands over to openNewbieTask, which does the navigating itself.
 */
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { TextLink } from '../../login/page/TextLink';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { openNewbieTask } from './openNewbieTask';

/** Says well done, and what could be learned next. */
export const NewbieTaskDoneScreen = observer(function NewbieTaskDoneScreen({
  navigation,
  route,
}: ScreenProps<{ taskName?: string }>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const manager = NewbieTaskManager.shared();
  // Both counts are read inside the render, where the observer can track them, and go into the
  // progress text under the names done and total.
  const { completedApplicableCount: done, totalApplicableCount: total } = manager;
  // Only the first recommendation is offered. With an empty list next is undefined, and the link
  // at the bottom is left out.
  const [next] = manager.recommendedTasks;
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('newbieTasks')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          <IconFont
            circle
            name="ic_success"
            size={48}
            viewSize={96}
            color={colors.qk_primaryColor}
            backgroundColor={colors.qk_tertiaryNoticeBackgroundColor}
          />
          <Text role="heading" style={styles.title}>
            {t('newbieWellDone')}
          </Text>
          <Text style={styles.text}>
            {t('newbieLearned', { name: route.params?.taskName ?? '' })}
          </Text>
          <Text style={styles.text}>{t('newbieProgress', { done, total })}</Text>
          <ConfirmButton style={styles.button} text={t('goOn')} onPress={navigation.goBack} />
          {next ? (
            <TextLink
              text={t('newbieNext', { name: next.title })}
              onPress={() => openNewbieTask(next.code)}
            />
          ) : null}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * Title and text start from the theme's text styles; a key written after the spread wins over the
 * same key in the theme.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    content: { alignItems: 'center', gap: 12, padding: 24, paddingTop: 64 },
    title: { ...text.title, marginTop: 12 },
    text: { ...text.body, textAlign: 'center' },
    button: { width: 240, marginVertical: 20 },
  });
}
