/*
 * Shows a background task as a CentreRow with its state and progress. A finished task opens when
 * pressed, and if it made a file, the file's address can be copied or the file shared. Failures of
 * opening, copying and sharing all end in showError.
 */
import { setStringAsync } from 'expo-clipboard';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import type { IconName } from '../../components/icons/IconFontSet';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import {
  SolidColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { forVisitors } from '../../core/forVisitors';
import { t } from '../../core/texts/i18n';
import type { AsyncTask } from '../messageApi';
import { fileAddress, openTask } from '../openTask';
import { paleIcon } from '../paleIcon';
import { shareTaskFile } from '../shareTaskFile';
import { CentreRow } from './CentreRow';
import { TaskStateTag } from './TaskStateTag';

/** Only what has ended well leads somewhere. */
const FINISHED = 2;

export const TaskRow = observer(function TaskRow({ task }: { task: AsyncTask }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, state, progress, startDate, endDate, fileUrl, jobType } = task;
  // Guards the press as well as the actions: a running or failed task ignores a press and offers
  // nothing to copy or share.
  const isFinished = state === FINISHED;
  // A file address alone decides the icon and its colour, whatever the state of the task.
  const icon: IconName = fileUrl ? 'ic_export' : 'ic_settings';

  async function copy(address: string) {
    // The copied address goes through forVisitors too, while sharing and opening don't use it. The
    // toast comes only once the clipboard has been written; a failure goes to the caller's catch
    // instead.
    await setStringAsync(forVisitors(fileAddress(address)));
    Toast.success(t('copySuccess'));
  }

  // The time is that of the end and, while endDate is missing or empty, that of the start. Both
  // actions need a fileUrl besides the finished state.
  return (
    <CentreRow
      icon={{ ...paleIcon(fileUrl ? SolidColors.green : SolidColors.blue), name: icon }}
      title={title}
      time={endDate || startDate}
      state={<TaskStateTag state={state} progress={progress} />}
      onPress={() => isFinished && openTask({ name: title, jobType, fileUrl }).catch(showError)}
      actions={
        isFinished && fileUrl ? (
          <View style={styles.actions}>
            <Touchable role="button" hitSlop={8} onPress={() => copy(fileUrl).catch(showError)}>
              <Text style={styles.action}>{t('copy')}</Text>
            </Touchable>
            <Touchable
              role="button"
              hitSlop={8}
              onPress={() => shareTaskFile(fileAddress(fileUrl), title).catch(showError)}
            >
              <Text style={styles.action}>{t('share')}</Text>
            </Touchable>
          </View>
        ) : null
      }
    />
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    actions: { gap: 14, paddingLeft: 8 },
    action: texts(theme).link,
  });
}
