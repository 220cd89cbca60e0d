import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { showError } from '../../components/popup/showError';
import {
  BARCODE_READS_BOTH,
  QRCODE_READS_BOTH,
  SCAN_INTEREST_RECT_ENABLE,
  scanOptions,
} from '../../components/scan/scanOptions';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';

const OPTIONS = [
  { key: SCAN_INTEREST_RECT_ENABLE, title: 'readOnlyInsideFrame' },
  { key: BARCODE_READS_BOTH, title: 'barcodeReadsQrcode' },
  { key: QRCODE_READS_BOTH, title: 'qrcodeReadsBarcode' },
] as const;

/** How the camera reads codes on this device. Each choice holds at once. */
export function CameraScanSettingScreen({ route }: ScreenProps<{ onChange: () => void }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [values, setValues] = useState<boolean[]>();

  useEffect(() => {
    Promise.all(OPTIONS.map(({ key }) => scanOptions.isOn(key))).then(setValues);
  }, []);

  async function change(index: number, isOn: boolean) {
    setValues((known) => known?.with(index, isOn));
    await scanOptions.set(OPTIONS[index].key, isOn);
    route.params.onChange();
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('scanSettings')} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.rows}>
          {values?.map((value, index) => (
            <FormSwitchCell
              key={OPTIONS[index].key}
              title={t(OPTIONS[index].title)}
              value={value}
              onValueChange={(isOn) => change(index, isOn).catch(showError)}
            />
          ))}
        </View>
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    rows: { marginTop: 10, gap: 1 },
  });
}
