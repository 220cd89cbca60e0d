/*
 * Shows a switch for each camera option, stores a change and then tells the page that opened this
 * one. The switches appear together, once all stored values have been read.
 */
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
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';

/**
 * The position ties everything together: the value at index 1 belongs to the second option here,
 * both when loading and when changing.
 */
const OPTIONS = [
  { key: SCAN_INTEREST_RECT_ENABLE, title: 'readOnlyInsideFrame' },
  { key: BARCODE_READS_BOTH, title: 'barcodeReadsQrcode' },
  { key: QRCODE_READS_BOTH, title: 'qrcodeReadsBarcode' },
] as const;

/** How the camera reads codes on this device. Each choice holds at once. */
export function CameraScanSettingScreen({ route }: ScreenProps<{ onChange: () => void }>) {
  const [values, setValues] = useState<boolean[]>();

  useEffect(() => {
    // `Promise.all` keeps the order of the options, whichever is read first.
    Promise.all(OPTIONS.map(({ key }) => scanOptions.isOn(key))).then(setValues);
  }, []);

  async function change(index: number, isOn: boolean) {
    // The switch moves before the value is stored. `with` makes a copy, so React sees a new array.
    setValues((known) => known?.with(index, isOn));
    await scanOptions.set(OPTIONS[index].key, isOn);
    // Comes after the storing, because the opener reads the options again and must find the new
    // value. If storing rejects, the opener isn't told and the error is shown.
    route.params.onChange();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('scanSettings')} />
      <DuoContentSafeAreaView>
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
    </Page>
  );
}

const styles = StyleSheet.create({
  rows: { marginTop: 10, gap: 1 },
});
