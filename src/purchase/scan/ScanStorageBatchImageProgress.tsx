/*
 * Shows a floating pill with the state of the store's picture upload, and nothing while the upload
 * has no pictures. The counts are read while rendering inside an observer, so the pill follows the
 * task without state of its own. Pressing it leads to the upload screen or, once the upload has
 * stopped with failures, offers to retry or drop them.
 */
import { observer } from 'mobx-react-lite';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';

interface Props {
  store: ScanStorageStoreV2;
  navigation: ScreenProps['navigation'];
}

/** How far the pictures are that go up while the user works on. */
export const ScanStorageBatchImageProgress = observer(function ScanStorageBatchImageProgress({
  store,
  navigation,
}: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { batchImageUpload: task } = store;
  const { total, success, failed, running } = task;
  // Has to stay below the theme hooks: React needs the same hooks on every render, also when total
  // goes from 0 to 5.
  if (!total) return null;

  function press() {
    if (running || !failed) {
      navigation.navigate('ScanStorageBatchImageUploadScreen', { store });
      return;
    }
    // The order matters: index 0 retries, and any other index drops the failed pictures.
    const options = [t('scanPicturesRetry'), t('scanPicturesDrop')];
    ActionSheet.showActionSheetWithOptions({ options }, (index) =>
      index ? task.dropFailed() : task.retry(),
    );
  }

  // Failures are held back while the upload runs: with total 12, success 9 and failed 3 it reads 9
  // of 12, and only after stopping does it report the 3.
  const label =
    failed && !running
      ? t('scanPicturesFailed', { num: failed })
      : t('scanPicturesProgress', { num: success, total });
  // With box-none the wrapper takes no touches itself, only the pill does.
  return (
    <View style={styles.place} pointerEvents="box-none">
      <Touchable style={styles.pill} accessibilityRole="button" onPress={press}>
        {running ? <ActivityIndicator size="small" color={colors.qk_tertiaryInfoColor} /> : null}
        <Text style={[styles.text, failed > 0 && !running && styles.failed]}>{label}</Text>
        <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    place: { position: 'absolute', right: 20, bottom: 16 },
    pill: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 16,
      borderRadius: 24,
      borderWidth: 1,
      borderColor: colors.qk_popBorderColor,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    text: text.value,
    failed: { color: colors.qk_redColor },
  });
}
