/*
 * Lists the steps in the order given, with a dot, a label and, for finished ones, a time; it holds
 * no state, so progress shows when the parent passes new steps.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { MONO } from '../../platform/monospace';
import { palette } from '../chat/palette';
import type { Pipeline } from './assistantTypes';

/** What is being done for an answer, until its first word comes. */
export function PipelineView({ steps }: Pick<Pipeline, 'steps'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // React tells the rows apart by stepKey, so it must be unique among the steps. Done recolours
  // the dot and shows the time, active recolours the label, and another state keeps the plain
  // styles.
  return (
    <View style={styles.steps}>
      {steps.map(({ stepKey, label, state, time }) => (
        <View key={stepKey} style={styles.step}>
          <View style={[styles.dot, state === 'done' && styles.done]} />
          <Text style={[styles.label, state === 'active' && styles.active]}>{label}</Text>
          {state === 'done' && <Text style={styles.time}>{time}</Text>}
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  // The label takes the free width, which puts the time at the right end of the row.
  return StyleSheet.create({
    steps: {
      alignSelf: 'flex-start',
      gap: 8,
      minWidth: 220,
      padding: 14,
      borderRadius: 12,
      backgroundColor: colors.surface,
    },
    step: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    dot: { width: 7, height: 7, borderRadius: 4, backgroundColor: colors.primary },
    done: { backgroundColor: colors.success },
    label: { flex: 1, fontSize: size(14), color: colors.textSecondary },
    active: { color: colors.text },
    time: { fontFamily: MONO, fontSize: size(11), color: colors.textTertiary },
  });
}
