import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyView } from '../components/list/EmptyView';
import { ThemeProvider } from '../components/theme/ThemeKit';
import { t } from '../core/texts/i18n';
import { applyDeviceLanguage } from '../login/launch/applyDeviceLanguage';

/** In place of the application, where the browser would let none of it work. */
export const InsecureAddress = observer(function InsecureAddress() {
  useEffect(() => void applyDeviceLanguage(), []);
  return (
    <ThemeProvider>
      <View style={styles.fill}>
        <EmptyView desc={t('needsSecureAddress')} />
      </View>
    </ThemeProvider>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
