import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import type { IconName } from '../../components/icons/IconFontSet';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import {
  type Gradient,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Props {
  text: string;
  /** What it is called where nobody sees it; else as it reads. */
  label?: string;
  iconName: IconName;
  iconBackgroundColor: Gradient | string;
  onPress: () => void;
}

const MAX_WIDTH = 640;
const TILE_WIDTH = 104;

export function QuickFuncGrid({ children }: { children: ReactNode }) {
  return <View style={styles.grid}>{children}</View>;
}

export function QuickFuncTile(props: Props) {
  const { text, label = text, iconName, iconBackgroundColor, onPress } = props;
  const themeStyles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const columns = Math.max(4, Math.floor(Math.min(width, MAX_WIDTH) / TILE_WIDTH));
  return (
    <DebouncedTouchable
      role="button"
      aria-label={label}
      style={[styles.tile, { width: `${100 / columns}%` }]}
      onPress={onPress}
    >
      <FuncIcon name={iconName} backgroundColor={iconBackgroundColor} />
      <FittingText numberOfLines={2} style={themeStyles.text}>
        {text}
      </FittingText>
    </DebouncedTouchable>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', width: '100%' },
  tile: { alignItems: 'center', gap: 8, paddingVertical: 12 },
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    text: {
      ...text.note,
      paddingHorizontal: 2,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
  });
}
