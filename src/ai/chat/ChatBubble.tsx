/*
 * Shows the user's words in a bubble on the right, with a row beneath for a status text and a
 * retry button. It keeps no state: an empty or absent status draws no text, and the button is
 * there just when the caller passes onRetry, so the caller withdraws it by leaving that out.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { MONO } from '../../platform/monospace';
import { palette } from './palette';

interface Props {
  text: string;
  /** What became of it. */
  status?: string;
  /** Given when it didn't arrive. */
  onRetry?: () => void;
}

/** What the user has said. */
export function ChatBubble({ text, status, onRetry }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <View style={styles.bubble}>
        <Text selectable style={styles.text}>
          {text}
        </Text>
      </View>
      <View style={styles.below}>
        {!!status && <Text style={styles.status}>{status}</Text>}
        {onRetry && (
          <Touchable role="button" hitSlop={12} onPress={onRetry}>
            <Text style={styles.retry}>{t('retry')}</Text>
          </Touchable>
        )}
      </View>
    </View>
  );
}

/**
 * The row's alignItems holds both the bubble and the line below it to the right edge, and the
 * limit of 80% makes long texts wrap before they reach the left one.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  return StyleSheet.create({
    row: { alignItems: 'flex-end', gap: 4 },
    bubble: {
      maxWidth: '80%',
      paddingHorizontal: 14,
      paddingVertical: 10,
      borderRadius: 16,
      borderBottomRightRadius: 4,
      backgroundColor: colors.bubbleUser,
    },
    text: { fontSize: size(15), lineHeight: size(22), color: colors.bubbleUserText },
    below: { flexDirection: 'row', gap: 10 },
    status: { fontFamily: MONO, fontSize: size(11), color: colors.textTertiary },
    retry: { fontSize: size(12), color: colors.primary },
  });
}
