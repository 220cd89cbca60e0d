import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyView } from '../components/list/EmptyView';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { t } from '../core/texts/i18n';

interface Props {
  error: Error;
  header?: ReactNode;
  onReload: () => void;
}

/** Where drawing fails, the user reads why and can try again, in place of an empty window. */
export function ErrorPage({ error: { message }, header, onReload }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.page}>
      {header}
      <EmptyView desc={t('drawingFailed', { message })} containReload onReloadHandler={onReload} />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
