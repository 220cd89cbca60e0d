import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import { t } from '../core/texts/i18n';
import { shareSheet } from './shareSheet';

/** Android's web view shows no papers, so another application does. */
export function PdfView({ uri }: { uri: string }) {
  useEffect(() => {
    shareSheet.sharePdf(uri, 'document.pdf').catch(() => {});
  }, [uri]);
  return <Text style={styles.hint}>{t('openedElsewhere')}</Text>;
}

const styles = StyleSheet.create({ hint: { margin: 40, textAlign: 'center', color: '#888' } });
