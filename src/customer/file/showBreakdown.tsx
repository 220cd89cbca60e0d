import { StyleSheet, Text, View } from 'react-native';
import { Alert } from '../../components/popup/Alert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';

interface Line {
  title: string;
  value: string;
}

/** Shows of what a figure consists. */
export function showBreakdown(title: string, lines: Line[]) {
  Alert.alert({
    title,
    message: '',
    buttons: [{ text: t('confirm') }],
    renderContent: () => <Lines lines={lines} />,
  });
}

function Lines({ lines }: { lines: Line[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.lines}>
      {lines.map(({ title, value }) => (
        <Text key={title} style={styles.title}>
          {captioned(title)}
          <Text style={styles.value}>{value}</Text>
        </Text>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    lines: { gap: 8, paddingHorizontal: 24, paddingBottom: 20 },
    title: text.body,
    value: text.amount,
  });
}
