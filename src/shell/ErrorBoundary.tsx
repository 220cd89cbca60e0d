import { reloadAppAsync } from 'expo';
import { Component, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyView } from '../components/list/EmptyView';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { AppLogger } from '../core/AppLogger';
import { t } from '../core/i18n';
import { crashReport } from '../platform/crashReport';

/** Where drawing fails, the user reads why and can start again, in place of an empty window. */
export class ErrorBoundary extends Component<{ children: ReactNode }> {
  static getDerivedStateFromError(error: Error) {
    return { error };
  }

  override state: { error?: Error } = {};

  override componentDidCatch(error: Error) {
    crashReport.captureException(error);
    AppLogger.logDefault(`js error: Fatal: ${error.name} ${error.message}`);
  }

  override render() {
    const { error } = this.state;
    return error ? <ErrorPage error={error} /> : this.props.children;
  }
}

function ErrorPage({ error }: { error: Error }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.page}>
      <EmptyView
        desc={t('drawingFailed', { message: error.message })}
        containReload
        onReloadHandler={() => reloadAppAsync()}
      />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
