import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { PrinterStateCheckView } from '../../devices/printers/PrinterStateCheckView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PrintManager } from '../PrintManager';
import { ButtonSwitch } from './ButtonSwitch';
import { PrinterSettingScreen } from './PrinterSettingScreen';
import { PrintTemplateListScreen } from './PrintTemplateListScreen';

/** Everything about printing: by the shop's templates, or as this device has it. */
export const PrintIndexScreen = observer(function PrintIndexScreen({ navigation }: ScreenProps) {
  const manager = PrintManager.shared();
  const { isPrintV3 } = manager;

  function choose(place: number) {
    if ((place === 0) === isPrintV3) return;
    withLoading(() => manager.setIsPrinterV3(place === 0)).catch(showError);
  }

  const Settings = isPrintV3 ? PrintTemplateListScreen : PrinterSettingScreen;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('PrintIndexScreen')}
        enableBackToHome="always"
      />
      <View style={styles.choice}>
        <ButtonSwitch
          options={[t('printByTemplates'), t('printByDevice')]}
          activeIndex={isPrintV3 ? 0 : 1}
          onChange={choose}
        />
      </View>
      {isPrintV3 ? <PrinterStateCheckView /> : null}
      <Settings embedded navigation={navigation} />
    </Page>
  );
});

const styles = StyleSheet.create({
  choice: { marginVertical: 12, alignItems: 'center' },
});
