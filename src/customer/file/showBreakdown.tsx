import { Text, View } from 'react-native';
import { Alert } from '../../components/popup/Alert';
import type { Theme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';

/** Shows of what a figure consists. */
export function showBreakdown(
  title: string,
  lines: { title: string; value: string }[],
  theme: Theme,
) {
  const { body, amount } = texts(theme);
  Alert.alert({
    title,
    message: '',
    renderContent: () => (
      <View style={{ gap: 8, paddingHorizontal: 24, paddingBottom: 20 }}>
        {lines.map(({ title: part, value }) => (
          <Text key={part} style={body}>
            {`${part}：`}
            <Text style={[amount, { color: theme.colors.qk_primaryColor }]}>{value}</Text>
          </Text>
        ))}
      </View>
    ),
    buttons: [{ text: t('confirm') }],
  });
}
