/*
 * Shows the newest notice of a refresh controller, with a button that closes it, and draws nothing
 * while there is none. The controller's subscription causes the redraw; the laid-out text then
 * reports its height, which goes into state and through `noticeHeight` into the height of the box.
 * Closing goes by the notice's id, and an earlier notice that is still kept then takes its place.
 */
import { useState, useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { RefreshController } from './createRefreshController';
import { noticeHeight } from './noticeHeight';

const SHARE_OF_PANE = 0.4;

/** Says in its own pane why a list couldn't be loaded: the page beside it goes on. */
export function DuoLegacyRefreshNotice({ controller }: { controller: RefreshController }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height: paneHeight } = useLayout();
  const notice = useSyncExternalStore(controller.subscribe, controller.notice);
  // Until the text has been measured this is 0, which gives the least height. It is kept from one
  // notice to the next, since a text of the same size may bring no new report.
  const [textHeight, setTextHeight] = useState(0);
  // This return has to stay below the hooks, which must run in the same order at each render.
  if (!notice) return null;
  const { id, message } = notice;
  const most = paneHeight * SHARE_OF_PANE;
  return (
    <View
      testID="duo-legacy-refresh-notice"
      style={[
        styles.notice,
        { maxHeight: most, height: noticeHeight(textHeight, most, StyleSheet.hairlineWidth) },
      ]}
    >
      <ScrollView onContentSizeChange={(_width, height) => setTextHeight(height)}>
        <Text style={styles.text}>{`${t('hint')}\n${message}`}</Text>
      </ScrollView>
      <TouchableOpacity
        testID="duo-legacy-refresh-notice-confirm"
        style={styles.button}
        accessibilityRole="button"
        onPress={() => controller.closeNotice(id)}
      >
        <Text style={styles.buttonText}>{t('confirm')}</Text>
      </TouchableOpacity>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    notice: {
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: {
      ...text.body,
      paddingHorizontal: 12,
      paddingVertical: 8,
      color: colors.qk_primaryInfoColor,
    },
    button: { height: 44, minWidth: 44, alignItems: 'center', justifyContent: 'center' },
    buttonText: { ...text.body, color: colors.qk_primaryColor },
  });
}
