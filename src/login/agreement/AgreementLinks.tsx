import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  /** What stands before the names of the two documents. */
  lead: string;
  onOpen: (isAgreement: boolean) => void;
  style?: StyleProp<TextStyle>;
}

/** A sentence that links to the service agreement and the privacy policy. */
export function AgreementLinks({ lead, onOpen, style }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={[styles.text, style]}>
      {lead}
      <Text role="link" style={styles.link} onPress={() => onOpen(true)}>
        {t('proxyLink')}
      </Text>
      {t('andBetween')}
      <Text role="link" style={styles.link} onPress={() => onOpen(false)}>
        {t('privacyLink')}
      </Text>
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    text: text.note,
    link: { color: colors.qk_primaryColor },
  });
}
