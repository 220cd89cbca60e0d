import { observer } from 'mobx-react-lite';
import { FormSwitchCell } from '../../../components/form/FormSwitchCell';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { saveParameter } from '../../../core/parameters/saveParameter';
import { type TextKey, t } from '../../../core/texts/i18n';
import { BottomSheetPage } from '../../../goods/batchAdd/BottomSheetPage';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from '../ScanStorageStoreV2';
import { type ScanSwitch, storedScanConfig, switchesOf } from '../scanUiConfig';

const TITLES: Record<ScanSwitch, TextKey> = {
  enableEditPrice: 'editPrice',
  enableEditProps: 'Edit attributes',
  enableBindSpu: 'scanBindGoods',
  enableCoverSpuCode: 'scanCoverCode',
  enableMergeJsJm: 'scanMerge',
  enableSplitColorSize: 'scanSplit',
  enableUseProviderBarcodeState: 'scanUseBarcodes',
  notUseUpstreamPic: 'scanWithoutPictures',
  enableEditNum: 'scanEditNumbers',
  enableOrderQuickReceive: 'scanQuickReceive',
};

/** Which decisions the list offers for each style. */
export const ScanStorageUIConfigScreen = observer(function ScanStorageUIConfigScreen({
  navigation,
  route,
}: ScreenProps<{ store: ScanStorageStoreV2 }>) {
  const { store } = route.params;

  // Both ways into stock share the record: only what was changed is written.
  const save = (name: ScanSwitch, isOn: boolean) =>
    withLoading(() =>
      saveParameter('pur_scan_code_config', { ...storedScanConfig(), [name]: isOn ? 1 : 0 }),
    ).catch(showError);

  return (
    <BottomSheetPage title={t('scanListSettings')} navigation={navigation}>
      {switchesOf(store.storageType).map((name) => (
        <FormSwitchCell
          key={name}
          title={t(TITLES[name])}
          value={store.uiConfig[name]}
          onValueChange={(isOn) => save(name, isOn)}
        />
      ))}
    </BottomSheetPage>
  );
});
