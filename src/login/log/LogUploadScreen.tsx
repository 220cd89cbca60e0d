/*
 * Lists the logs that the device holds and uploads them all at one press. The list is read once,
 * when the screen opens, and decides between the empty view and the card and whether the button
 * can be pressed. With showLine among the route's parameters, the answer times of the servers
 * appear below.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { EmptyView } from '../../components/list/EmptyView';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { AppLogger } from '../../core/usage/AppLogger';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ServerLines } from './ServerLines';

/** Sends the device's log to the maker when something goes wrong. */
export const LogUploadScreen = observer(function LogUploadScreen({
  route,
}: ScreenProps<{ showLine?: boolean } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Undefined while the list is being read: neither the empty view nor the card shows, and the
  // button is disabled. An empty array means that there are no logs or that reading them failed.
  const [days, setDays] = useState<string[]>();

  useEffect(() => {
    AppLogger.allFilesInfo().then(setDays, () => setDays([]));
  }, []);

  async function upload() {
    Toast.loading();
    try {
      // The uploads run side by side, and the first failure ends the wait: of three files, two may
      // have arrived when the error shows. The list stays as it is, so another press sends all of
      // them again.
      await Promise.all((days ?? []).map(AppLogger.uploadLogFile));
      Toast.success(t('logUploaded'));
    } catch (error) {
      Toast.dismiss();
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('uploadLog')} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text style={styles.tip}>{t('uploadLogTip')}</Text>
        {days?.length === 0 && <EmptyView />}
        {!!days?.length && (
          <View style={styles.card}>
            {days.map((day) => (
              <Text key={day} style={styles.day}>
                {day}
              </Text>
            ))}
          </View>
        )}
        {route.params?.showLine && <ServerLines />}
      </ScrollView>
      <ConfirmButton
        style={styles.button}
        text={t('uploadLog')}
        disabled={!days?.length}
        onClick={upload}
      />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // On wide screens the button's 608 is the content's 640 less 16 of padding on either side, so
  // that its edges line up with the card's.
  return StyleSheet.create({
    content: { padding: 16, gap: 12, width: '100%', maxWidth: 640, alignSelf: 'center' },
    tip: { ...text.body, color: colors.qk_tertiaryInfoColor },
    card: {
      paddingHorizontal: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    day: { ...text.value, lineHeight: 48 },
    button: {
      width: '92%',
      maxWidth: 608,
      height: 48,
      borderRadius: 24,
      margin: 16,
      alignSelf: 'center',
    },
  });
}
