/*
 * Offers the chat modes as a row of radio buttons; the parent holds the chosen mode, hears of a
 * press through onChoose and passes the new mode back.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { AssistantSvg } from '../chat/AssistantSvg';
import { type ChatMode, chatModes } from '../chat/InputBar';
import { palette } from '../chat/palette';
import { pictures } from '../chat/pictures';

interface Props {
  mode: ChatMode;
  onChoose: (mode: ChatMode) => void;
}

/** How thoroughly the agent works on the next question. */
export function ModePanel({ mode: current, onChoose }: Props) {
  const theme = useTheme();
  const colors = palette(theme);
  const styles = withPropsStyles(theme, getStyles);
  // The modes and their order come from the keys of chatModes, so a new one needs a text there and
  // a picture under the same name. Object.keys is typed as string[], hence the cast. Pressing the
  // chosen mode calls onChoose again.
  return (
    <View role="radiogroup" style={styles.panel}>
      {(Object.keys(chatModes) as ChatMode[]).map((mode) => (
        <Touchable
          key={mode}
          role="radio"
          aria-checked={mode === current}
          style={[styles.row, mode === current && styles.chosen]}
          onPress={() => onChoose(mode)}
        >
          <AssistantSvg source={pictures[mode]} size={18} color={colors.onPrimarySoft} />
          <Text style={styles.text}>{t(chatModes[mode])}</Text>
        </Touchable>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const colors = palette(theme);
  // In a wide window the panel stops at 792 and is centred; less 16 of padding on both sides, 760
  // remain for the buttons, which share the width equally.
  return StyleSheet.create({
    panel: {
      flexDirection: 'row',
      alignSelf: 'center',
      gap: 8,
      width: '100%',
      maxWidth: 792,
      paddingHorizontal: 16,
      paddingTop: 8,
    },
    row: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      height: 44,
      borderRadius: 12,
      backgroundColor: colors.panelRow,
    },
    chosen: { backgroundColor: colors.primarySoft },
    text: { fontSize: ScreenScale.fontSize(14), color: colors.text },
  });
}
