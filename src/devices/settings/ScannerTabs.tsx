/*
 * Shows two tabs and one body below them: the page for scan guns, or the children that the parent
 * passes in for cloud scanners. The chosen key is local state. It starts from what this device can
 * do and is moved by taps or by isForCloud turning true. GunPage asks canHaveScanGuns again,
 * because the gun tab can be opened on a device without that ability.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { TabBar } from '../../home/search/TabBar';
import { BluetoothScanGuns } from '../guns/BluetoothScanGuns';
import { canHaveScanGuns } from '../guns/canHaveScanGuns';

const SmartScannerType = { ble: 'BLE', cloud: 'Cloud' } as const;

interface Props {
  /** Whoever comes here has a cloud scanner in his hands. */
  isForCloud: boolean;
  /** The page of the cloud scanners. */
  children: ReactNode;
}

/** Scan guns at this device, and cloud scanners of the whole shop. */
export function ScannerTabs({ isForCloud, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [tab, setTab] = useState<string>(
    canHaveScanGuns() ? SmartScannerType.ble : SmartScannerType.cloud,
  );
  // Switches only towards the cloud tab. When isForCloud turns false the tab stays, and a tap on
  // the gun tab holds until the flag turns true again.
  useEffect(() => {
    if (isForCloud) setTab(SmartScannerType.cloud);
  }, [isForCloud]);
  const items = [
    { key: SmartScannerType.ble, title: t('bluetoothBarcodeScanner') },
    { key: SmartScannerType.cloud, title: t('cloudBarcodeScanner') },
  ];
  return (
    <View style={styles.page}>
      <TabBar style={styles.tabs} items={items} activeKey={tab} jumpTo={setTab} />
      <DuoContentSafeAreaView style={styles.page}>
        {tab === SmartScannerType.cloud ? children : <GunPage />}
      </DuoContentSafeAreaView>
    </View>
  );
}

function GunPage() {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (canHaveScanGuns()) return <BluetoothScanGuns />;
  return <Text style={styles.tip}>{t('scanGunsNotHere')}</Text>;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1 },
    tabs: { backgroundColor: colors.qk_secondaryBackgroundColor },
    tip: { ...texts(theme).note, margin: 16 },
  });
}
