/*
 * Draws the top bar of the assistant: a centred title over a status line, with buttons for a new
 * conversation and the history at the right. It keeps no state; texts, colours and actions come
 * from the caller, and taps go straight back through the callbacks.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { AssistantSvg } from '../chat/AssistantSvg';
import { palette } from '../chat/palette';
import { pictures } from '../chat/pictures';

/**
 * The caller turns the state of the link into words and colours, so a new state needs no change
 * here. Dot and text have a colour each and may differ.
 */
interface Props {
  title: string;
  statusText: string;
  statusColor: string;
  dotColor: string;
  /** Given where the user can have the answers come here again. */
  onReconnect?: () => void;
  onNewConversation: () => void;
  onOpenHistory: () => void;
}

export function ChatHeader(props: Props) {
  const { title, statusText, statusColor, dotColor, onReconnect } = props;
  const theme = useTheme();
  const colors = palette(theme);
  const styles = withPropsStyles(theme, getStyles);
  // The link to reconnect stands in the status line only while `onReconnect` is given; `hitSlop`
  // widens its touch area by 10 on each side because the text is small. The two buttons show
  // pictures alone, so `aria-label` is what a screen reader has to read out.
  return (
    <NavigationHeaderWithRoute
      backgroundColor={colors.bar}
      style={styles.bar}
      navigationTitleItem={
        <View style={styles.titles}>
          <Text role="heading" numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          <View style={styles.status}>
            <View style={[styles.dot, { backgroundColor: dotColor }]} />
            <Text numberOfLines={1} style={[styles.statusText, { color: statusColor }]}>
              {statusText}
            </Text>
            {onReconnect && (
              <Touchable role="button" hitSlop={10} onPress={onReconnect}>
                <Text style={styles.reconnect}>{t('assistantReconnect')}</Text>
              </Touchable>
            )}
          </View>
        </View>
      }
      navigationRightItem={
        <View style={styles.buttons}>
          <Touchable
            role="button"
            aria-label={t('assistantNewConversation')}
            style={styles.button}
            onPress={props.onNewConversation}
          >
            <AssistantSvg source={pictures.newConversation} color={colors.textSecondary} />
          </Touchable>
          <Touchable
            role="button"
            aria-label={t('assistantHistory')}
            style={styles.button}
            onPress={props.onOpenHistory}
          >
            <AssistantSvg source={pictures.history} color={colors.textSecondary} />
          </Touchable>
        </View>
      }
    />
  );
}

function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  // The buttons take 80 in width, two of 40, so a padding of 96 leaves 16 between them and a long
  // title. It is the same on both sides to keep the title centred, although buttons stand only at
  // the right. Text grows with the font scale, while the dot and the buttons keep their size.
  return StyleSheet.create({
    bar: { borderBottomColor: colors.borderSoft },
    titles: { alignItems: 'center', paddingHorizontal: 96, maxWidth: '100%' },
    title: { fontSize: size(16), fontWeight: '600', color: colors.text },
    status: { flexDirection: 'row', alignItems: 'center', gap: 5 },
    dot: { width: 6, height: 6, borderRadius: 3 },
    statusText: { fontSize: size(11) },
    reconnect: { fontSize: size(11), color: colors.primary },
    buttons: { flexDirection: 'row' },
    button: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
  });
}
