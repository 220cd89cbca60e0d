import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';

interface Props {
  title: string;
  subtitle?: string;
  onClose: () => void;
  children: ReactNode;
}

/** The panel of a tool: what it is about, and the way out. */
export function ToolCard({ title, subtitle, onClose, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.header}>
        <Text style={styles.title}>
          {title}
          {subtitle ? <Text style={styles.subtitle}>{`  ${subtitle}`}</Text> : null}
        </Text>
        <Touchable hitSlop={10} accessibilityRole="button" onPress={onClose}>
          <Text style={styles.close}>{t('close')}</Text>
        </Touchable>
      </View>
      {children}
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: { padding: 16 },
    header: { height: 32, flexDirection: 'row', justifyContent: 'space-between' },
    title: text.name,
    subtitle: text.note,
    close: text.note,
  });
}
