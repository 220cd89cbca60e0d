import type { ReactNode } from 'react';
import { Pressable, type PressableProps, StyleSheet, View } from 'react-native';
import { DuoMeasuredLayoutContext, useLayout } from '../../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';

const WIDTH = 756;

interface Props {
  children: ReactNode;
  onPressBeside?: PressableProps['onPress'];
}

/** A panel at the right edge. The editor stays in sight beside it, but takes no touches. */
export function SaleSheetFrame({ children, onPressBeside }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const window = useLayout();
  const width = Math.min(WIDTH, window.width);
  const left = (window.left ?? 0) + window.width - width;
  const layout = { left, width, height: window.height };
  return (
    <View style={styles.backdrop}>
      {onPressBeside ? (
        <Pressable
          aria-hidden
          focusable={false}
          style={StyleSheet.absoluteFill}
          onPress={onPressBeside}
        />
      ) : null}
      <DuoMeasuredLayoutContext value={layout}>
        <View style={[styles.panel, { width: layout.width }]} role="dialog">
          {children}
        </View>
      </DuoMeasuredLayoutContext>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    backdrop: { flex: 1, alignItems: 'flex-end', backgroundColor: '#00000066' },
    panel: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
