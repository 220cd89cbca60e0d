import { useState } from 'react';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { FormFooter } from '../../../components/form/FormFooter';
import { showError } from '../../../components/popup/showError';
import { jumpToScan } from '../../../components/scan/jumpToScan';
import { t } from '../../../core/texts/i18n';
import { refuseCode } from '../../../devices/refuseCode';
import { useScannedCodes } from '../../../devices/useScannedCodes';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuBarcode } from '../GoodsDetail';
import { ColorSections } from '../stock/ColorSections';
import { QrCodeColorCell } from './QrCodeColorCell';
import { QrStore } from './QrStore';

interface Params {
  colors: ChosenSpec[];
  sizes: ChosenSpec[];
  isEdit: boolean;
  barcodes?: SkuBarcode[];
  onQrCodeCallBack: (list: SkuBarcode[]) => void;
  onBarcodeEntered?: (barcode: string) => void;
  /** Why a barcode can't be had, if other goods have it. */
  conflictOf?: (barcode: string) => string;
}

/** The barcode of each colour and size of a style. */
export function QrCodeScreen({ navigation, route }: ScreenProps<Params>) {
  const { colors, sizes, isEdit, barcodes, onQrCodeCallBack } = route.params;
  const { onBarcodeEntered, conflictOf } = route.params;
  const [store] = useState(() => new QrStore(colors, sizes, barcodes, onBarcodeEntered));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  useScannedCodes(isEdit ? take : undefined);

  function take(code: string) {
    try {
      store.takeScanned(code);
    } catch (error) {
      refuseCode((error as Error).message);
    }
  }

  function scan(key: string) {
    const didReceivedData = (code: string, done: (keepScanning: boolean) => void) => {
      store.select(key);
      store.takeScanned(code);
      done(false);
    };
    jumpToScan({ params: { didReceivedData } }).catch(showError);
  }

  function confirm() {
    try {
      onQrCodeCallBack(store.confirm());
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('barcode')} onLeftClickHandler={leave} />
      <DuoContentSafeAreaView>
        <ColorSections
          colors={colors}
          renderColor={(color) => (
            <QrCodeColorCell
              item={color}
              store={store}
              isEdit={isEdit}
              onScan={scan}
              conflictOf={conflictOf}
            />
          )}
        />
        {isEdit && <FormFooter title={t('confirm')} onPress={confirm} />}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
}
