import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { SuggestionHead } from './suggestionKinds';
import { headColor, headTitle } from './suggestionLook';

interface Props {
  type: SuggestionHead;
  isOpen: boolean;
  unReadCount: number;
  onPress: (type: SuggestionHead) => void;
}

const PALE = '14';

export function TabBarItem({ type, isOpen, unReadCount, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const text = [styles.text, isOpen && styles.selectedText];
  return (
    <Touchable
      role="tab"
      aria-selected={isOpen}
      hitSlop={7}
      style={[
        styles.pill,
        { backgroundColor: `${headColor(type)}${PALE}` },
        isOpen && styles.selected,
      ]}
      onPress={() => onPress(type)}
    >
      <Text style={text}>{t(headTitle(type))}</Text>
      {unReadCount > 0 ? <Text style={text}>{unReadCount}</Text> : null}
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    pill: {
      height: 30,
      minWidth: 67,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      paddingHorizontal: 12,
      borderRadius: 15,
      borderWidth: 1,
      borderColor: 'transparent',
    },
    selected: { borderColor: colors.qk_primaryColor },
    text: { ...texts(theme).note, color: colors.qk_primaryInfoColor },
    selectedText: { color: colors.qk_primaryColor },
  });
}
