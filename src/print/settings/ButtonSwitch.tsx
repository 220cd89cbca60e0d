import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  options?: string[];
  activeIndex?: number;
  onChange?: (index: number) => void;
}

/** One of a few options, side by side. */
export function ButtonSwitch({ options = [], activeIndex, onChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.frame} role="radiogroup">
      {options.map((option, index) => {
        const isActive = index === activeIndex;
        return (
          <TouchableOpacity
            key={option}
            role="radio"
            aria-checked={isActive}
            style={[styles.button, isActive && styles.active]}
            onPress={() => onChange?.(index)}
          >
            <Text style={[styles.text, isActive && styles.activeText]} numberOfLines={1}>
              {option}
            </Text>
          </TouchableOpacity>
        );
      })}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    frame: {
      flexShrink: 1,
      flexDirection: 'row',
      borderWidth: 1,
      borderRadius: 6,
      borderColor: colors.qk_primaryColor,
      overflow: 'hidden',
    },
    button: {
      flexShrink: 1,
      minHeight: 32,
      paddingHorizontal: 12,
      alignItems: 'center',
      justifyContent: 'center',
    },
    active: { backgroundColor: colors.qk_primaryButtonColor },
    text: { ...texts(theme).body, color: colors.qk_primaryColor },
    activeText: { color: colors.qk_depthBgInfoColor },
  });
}
