import { StyleSheet, Text, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { syncImageServerUrl } from '../../core/parameters/systemLoaders';
import { type TextKey, t } from '../../core/texts/i18n';
import { AppLogger } from '../../core/usage/AppLogger';
import { DbSyncCore } from '../../db/DbSyncCore';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';

interface Task {
  title: TextKey;
  note: TextKey;
  done: TextKey;
  run: () => Promise<unknown>;
}

const TASKS: Task[] = [
  {
    title: 'loadAllAnew',
    note: 'loadAllAnewNote',
    done: 'allLoadedAnew',
    run: () => DbSyncCore.syncDataWithTypes(DbSyncCore.tableTypes, true),
  },
  {
    title: 'loadImageServer',
    note: 'loadImageServerNote',
    done: 'imageServerLoaded',
    run: syncImageServerUrl,
  },
  { title: 'sendLog', note: 'sendLogNote', done: 'logSent', run: sendLog },
];

async function sendLog() {
  for (const day of await AppLogger.allFilesInfo()) await AppLogger.uploadLogFile(day);
}

/** What helps when a device shows something else than the others. */
export function SystemMaintainScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);

  async function run({ run: work, done }: Task) {
    try {
      await withLoading(work);
      Toast.success(t(done));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('systemMaintain')} enableBackToHome="ask" />
      <DuoContentSafeAreaView>
        {TASKS.map((task) => (
          <View key={task.title} style={styles.task}>
            <ListViewTextArrowCell title={t(task.title)} tapHandler={() => run(task)} />
            <Text style={styles.note}>{t(task.note)}</Text>
          </View>
        ))}
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    task: { marginTop: 10 },
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 8 },
  });
}
