import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { loadInBackground } from '../../core/loading/loadAgain';
import { saveParameter } from '../../core/parameters/saveParameter';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { loadTagSettings } from '../labels/tagSettings';
import { PrintManager } from '../PrintManager';

/** What holds for all of the shop's printers. */
export const PrintBasicSettingScreen = observer(function PrintBasicSettingScreen({
  navigation,
}: ScreenProps) {
  const manager = PrintManager.shared();
  const templates = manager.print3TemplateManager;
  useEffect(() => {
    // The label template decides where nothing was chosen here.
    loadInBackground(() => loadTagSettings());
  }, []);
  const labelSwitches: {
    title: TextKey;
    value: boolean;
    code: 'rofa_barcode_print_count_by_stock_num' | 'rofa_barcode_print_not_blank';
  }[] = [
    {
      title: 'labelsByStock',
      value: manager.tagPrintByStockNum,
      code: 'rofa_barcode_print_count_by_stock_num',
    },
    {
      title: 'labelsNeedBarcode',
      value: manager.tagPrintNeedBarCode,
      code: 'rofa_barcode_print_not_blank',
    },
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('basicSettings')} />
      <DuoContentSafeAreaView>
        <KeyboardAwareScrollView bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}>
          <SeparatorLine height={10} transparent />
          <FormSwitchCell
            title={t('printSavedBills')}
            hintMessage={t('printSavedBillsHint')}
            value={templates.singleTpAutoPrint}
            onValueChange={(flag) => templates.setSingleTpAutoPrint(flag)}
          />
          <SeparatorLine height={10} transparent />
          {labelSwitches.map(({ title, value, code }) => (
            <FormSwitchCell
              key={code}
              title={t(title)}
              value={value}
              onValueChange={(flag) => saveParameter(code, flag).catch(showError)}
            />
          ))}
          <SeparatorLine height={10} transparent />
          <ListViewTextArrowCell
            title={t('whatBillsSay')}
            tapHandler={() => navigation.navigate('OldPrinTemplateListScreen')}
          />
        </KeyboardAwareScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});
