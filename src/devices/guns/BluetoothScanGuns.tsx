import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { bluetoothPhone } from '../../platform/bluetoothPhone';
import type { BluetoothDevice, CancelToken } from '../../print/bluetooth/Connection';
import { isCured } from '../../print/bluetooth/isCured';
import { dealPrintError } from '../../print/dealPrintError';
import { scanGuns } from './scanGuns';

async function toggle(gun: BluetoothDevice, isConnected: boolean) {
  try {
    await withLoading(() => (isConnected ? scanGuns.disConnect(gun) : scanGuns.connect(gun)));
    Toast.success(t(isConnected ? 'scanGunDisconnected' : 'scanGunConnected'));
  } catch (error) {
    await dealPrintError(error as Error);
  }
}

async function chooseStyle(usesBle: boolean) {
  await scanGuns.setAndroidConnMode(usesBle);
  Toast.show(t('holdsFromNextStart'));
}

/** The Bluetooth scan guns around: one tap connects them, and from then on they connect themselves. */
export const BluetoothScanGuns = observer(function BluetoothScanGuns() {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isSearching, setSearching] = useState(false);

  const [token] = useState<CancelToken>({});

  const search = useCallback(async () => {
    setSearching(true);
    try {
      await scanGuns.search(token);
    } catch (error) {
      await dealPrintError(error as Error);
      if (await isCured(error as Error)) await search();
    } finally {
      setSearching(false);
    }
  }, [token]);

  useEffect(() => {
    search();
    return () => token.cancel?.();
  }, [search, token]);

  return (
    <>
      <ScrollView style={styles.list}>
        <Text style={styles.tip}>{t('scanGunTip')}</Text>
        {scanGuns.sections.map(({ title, connected, data }) => (
          <View key={title}>
            <View style={styles.header}>
              <Text style={styles.title}>{title}</Text>
              {isSearching && !connected ? (
                <ActivityIndicator size="small" color={colors.qk_tertiaryInfoColor} />
              ) : null}
            </View>
            {data.map((gun) => (
              <ListViewTextArrowCell
                key={gun.id}
                title={gun.name}
                value={t(connected ? 'disconnectScanGun' : 'connectScanGun')}
                tapHandler={() => toggle(gun, connected)}
              />
            ))}
            {data.length || isSearching ? null : <Text style={styles.tip}>{t('noScanGun')}</Text>}
          </View>
        ))}
        {bluetoothPhone.bleModule ? (
          <FormSwitchCell
            style={styles.switch}
            title={t('scanGunUsesBle')}
            value={scanGuns.androidUseBle}
            onValueChange={(usesBle) => chooseStyle(usesBle).catch(showError)}
          />
        ) : null}
      </ScrollView>
      <FormFooter text={t('searchAgain')} disabled={isSearching} onClick={search} />
    </>
  );
});

function getStyles(theme: Theme) {
  const { note } = texts(theme);
  return StyleSheet.create({
    list: { flex: 1 },
    tip: { ...note, marginHorizontal: 16, marginVertical: 12 },
    header: { flexDirection: 'row', alignItems: 'center', gap: 8, marginHorizontal: 16 },
    title: { ...note, marginVertical: 10 },
    switch: { marginTop: 16 },
  });
}
