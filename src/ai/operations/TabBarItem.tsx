import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { getTabBgColor, getTabTitle, type MessageMainType } from '../../message/suggestionKinds';

interface Props {
  type: MessageMainType;
  isSel: boolean;
  unReadCount: number;
  onSelTypeChange: (type: MessageMainType) => void;
}

const PALE = '1A';

export function TabBarItem({ type, isSel, unReadCount, onSelTypeChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const text = [styles.text, isSel && styles.selectedText];
  return (
    <Touchable
      role="tab"
      aria-selected={isSel}
      hitSlop={7}
      style={[
        styles.pill,
        { backgroundColor: `${getTabBgColor(type)}${PALE}` },
        isSel && styles.selected,
      ]}
      onPress={() => onSelTypeChange(type)}
    >
      <Text style={text}>{t(getTabTitle(type))}</Text>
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
