import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { useReason } from '../../components/list/UnreadView';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  error: unknown;
  onRetry: () => void;
}

/** A month that couldn't be read. */
export function RecordErrorView({ error, onRetry }: Props) {
  const roles = withPropsStyles(useTheme(), texts);
  const reason = useReason(error);
  return (
    <View style={styles.view}>
      <Text style={roles.body}>{t('aiTryOnErrorTitle')}</Text>
      {reason ? <Text style={roles.note}>{reason}</Text> : null}
      <SecondaryButton text={t('aiTryOnRetry')} onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({
  view: { alignItems: 'center', gap: 16, paddingVertical: 64, paddingHorizontal: 24 },
});
