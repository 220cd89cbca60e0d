import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { IconFont } from '../components/icons/IconFont';
import type { IconName } from '../components/icons/IconFontSet';
import { ScreenScale } from '../components/theme/ScreenScale';
import { FittingText } from '../platform/FittingText';

interface Props {
  icon: IconName;
  /** One short word. */
  title: string;
  /** Read aloud in place of the title. */
  label?: string;
  role?: 'button' | 'search';
  /** Lies over the corner of the icon: a dot or a number. */
  badge?: ReactNode;
  onPress: () => void;
}

/** A button of the rail: an icon above its word. */
export function RailCell(props: Props) {
  const { icon, title, label = title, role = 'button', badge, onPress } = props;
  return (
    <DebouncedTouchable
      accessibilityRole={role}
      aria-label={label}
      style={styles.cell}
      onPress={onPress}
    >
      <View>
        <IconFont name={icon} size={24} color="#FFFFFF" />
        {badge}
      </View>
      {/* Japanese names have no blanks, and would be broken within a word. */}
      <FittingText numberOfLines={title.includes(' ') ? 2 : 1} style={styles.title}>
        {title}
      </FittingText>
    </DebouncedTouchable>
  );
}

const styles = StyleSheet.create({
  cell: {
    height: 58,
    paddingHorizontal: 2,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
  },
  title: {
    fontSize: ScreenScale.fontSize(11),
    color: '#FFFFFF',
    textAlign: 'center',
  },
});
