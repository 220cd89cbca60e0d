import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { dealPrintError } from '../dealPrintError';
import type { PrintJob } from '../PrintJob';
import { PrintManager } from '../PrintManager';
import { PrintMode } from '../PrintMode';
import { PrinterSettingStore } from './PrinterSettingStore';
import { PrinterTypeStore } from './PrinterTypeStore';

interface Props extends Pick<ScreenProps, 'navigation'> {
  /** It stands below another page's header. */
  embedded?: boolean;
}

const settings = () => PrintManager.shared().printTemplateManager;

function chooseMode() {
  const { systemParam, enablePCPrint } = stores.commonStore;
  const hasBoth = systemParam.support_multi_mode_simultaneous_print === '1';
  const options = [
    t('blePrint'),
    t('cloudPrint'),
    ...(hasBoth ? [t('bleAndCloudPrint')] : []),
    ...(enablePCPrint ? [t('pcPrint')] : []),
  ];
  ActionSheet.showActionSheetWithOptions({ title: t('printMode'), options }, (place) =>
    settings()
      .setPrintMode(place as PrintMode)
      .catch(showError),
  );
}

async function printTestPage(job: Partial<PrintJob>) {
  try {
    const page = { printType: 'bill', isPrintTest: true, ...job } as const;
    await withLoading(() => PrintManager.shared().print(page));
    Toast.success(t('testPageSent'));
  } catch (error) {
    await dealPrintError(error as Error);
  }
}

/** How this device prints where the shop's printers have no templates. */
export const PrinterSettingScreen = observer(function PrinterSettingScreen(props: Props) {
  const { navigation, embedded } = props;
  const { printMode, printModeName, printAlertChoosePrintModel } = settings();
  const hasBoth = printMode === PrintMode.LOCAL_AND_CLOUD;
  return (
    <Page>
      {embedded ? null : <NavigationHeaderWithRoute navigationTitleItem={t('printSetting')} />}
      <DuoContentSafeAreaView duoEdges={embedded ? [] : undefined}>
        <FormScroll>
          <FormEditorCell title={t('printMode')} value={printModeName} onPress={chooseMode} />
          <SeparatorLine height={10} transparent />
          {printMode === PrintMode.PC ? null : (
            <>
              <FormEditorCell
                title={t('printTemplate')}
                onPress={() => navigation.navigate('OldPrinTemplateListScreen')}
              />
              <SeparatorLine height={10} transparent />
            </>
          )}
          {printMode === PrintMode.LOCAL || hasBoth ? (
            <BluetoothSection navigation={navigation} />
          ) : null}
          {printMode === PrintMode.CLOUD || hasBoth ? <CloudSection /> : null}
          {printMode === PrintMode.PC ? <PcSection /> : null}
          {hasBoth ? (
            <>
              <SeparatorLine height={10} transparent />
              <FormSwitchCell
                title={t('remindPrintTypeWhenPrint')}
                value={printAlertChoosePrintModel}
                onValueChange={(flag) => settings().setPrintAlertChoosePrintModel(flag)}
              />
            </>
          ) : null}
        </FormScroll>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const BluetoothSection = observer(function BluetoothSection({ navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PrinterSettingStore());
  const { deviceID, deviceName, isOTM, printerType } = settings();
  const { firmware } = store;

  // Whoever only wants to look isn't stopped by a maker who doesn't answer.
  useEffect(() => {
    store.checkFirmware().catch(() => undefined);
  }, [store]);

  async function chooseType() {
    const types = new PrinterTypeStore();
    types.connectType = 1;
    await withLoading(() => types.load());
    const { dataSource } = types;
    ActionSheet.showActionSheetWithOptions(
      { title: t('selPrinterType'), options: dataSource.map(({ name }) => name) },
      (place) => store.chooseType(dataSource[place]).catch(showError),
    );
  }

  async function upgrade() {
    const message = t('upgradeFirmwareConfirm');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      await withLoading(() =>
        store.upgradeFirmware((part) => Toast.loading(`${Math.round(part * 100)}%`)),
      );
      Toast.success(t('firmwareUpgraded'));
    } catch (error) {
      await dealPrintError(error as Error);
    }
  }

  return (
    <>
      <Text style={styles.caption}>{t('blePrint')}</Text>
      <FormEditorCell
        title={t('selPrinter')}
        value={deviceName}
        placeholder={t('pleaseSelPrinterTip')}
        onPress={() =>
          navigation.navigate('PrinterPairScreen', {
            onSelect: store.choosePrinter.bind(store),
          })
        }
      />
      <SeparatorLine />
      <FormSwitchCell
        title={t('openOneToMul')}
        value={isOTM}
        onValueChange={(flag) => withLoading(() => store.setOTM(flag)).catch(showError)}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('selPrinterType')}
        value={printerType?.name}
        placeholder={t('pleaseSelPrinterType')}
        onPress={() => chooseType().catch(showError)}
      />
      {store.mayNotMatch ? (
        <Text style={styles.caption}>{t('checkPrintTypeMayNotMatch')}</Text>
      ) : null}
      {firmware?.upgradeFlag === 1 ? (
        <>
          <SeparatorLine />
          <FormEditorCell title={t('firmware')} value={firmware.firmwareVer} onPress={upgrade} />
        </>
      ) : null}
      {deviceID && printerType ? (
        <TestButton onPress={() => printTestPage({ printerType })} />
      ) : null}
    </>
  );
});

/** The cloud printer that belongs to this device. */
const CloudSection = observer(function CloudSection() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { cloudPrintConfig } = settings();
  const [code, setCode] = useState<string>();
  const [checkCode, setCheckCode] = useState<string>();

  useEffect(() => {
    settings().syncGetCloudConfig().catch(showError);
  }, []);

  async function bind() {
    const newCode = (code ?? cloudPrintConfig?.code ?? '').trim();
    if (!newCode) return Toast.show(t('pleaseSetCloudBoxCode'));
    const types = new PrinterTypeStore();
    types.connectType = 3;
    try {
      await withLoading(async () => {
        await types.load();
        const newCheckCode = (checkCode ?? cloudPrintConfig?.checkCode ?? '').trim();
        const type = await types.typeOf(newCode).catch(() => undefined);
        const [usual] = types.dataSource;
        await settings().updateCloudPrinterConfig(newCode, newCheckCode, type ?? usual);
      });
      Toast.success(t('testPageSent'));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <>
      <Text style={styles.caption}>{t('cloudPrint')}</Text>
      <FormEditorCell
        title={t('cloudBoxCode')}
        value={code ?? cloudPrintConfig?.code}
        placeholder={t('pleaseSetCloudBoxCode')}
        onValueChange={setCode}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('cloudBoxCheckCode')}
        value={checkCode ?? cloudPrintConfig?.checkCode}
        placeholder={t('cloudBoxCheckCodeTip')}
        onValueChange={setCheckCode}
      />
      <FormFooter title={t('bindAndTest')} onPress={bind} />
    </>
  );
});

/** Where the printer program of the shop's computer listens. */
const PcSection = observer(function PcSection() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { pcPrintConfig } = settings();
  const change = (fields: Partial<typeof pcPrintConfig>) =>
    settings()
      .updatePCPrinterConfig({ ...settings().pcPrintConfig, ...fields })
      .catch(showError);
  return (
    <>
      <Text style={styles.caption}>{t('pcPrint')}</Text>
      <FormEditorCell
        title={t('pcAddress')}
        value={pcPrintConfig.ip}
        placeholder="127.0.0.1"
        onValueChange={(ip) => change({ ip: ip.trim() })}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('pcPort')}
        value={pcPrintConfig.port}
        placeholder="22232"
        keyboardType="number-pad"
        maxLength={5}
        onValueChange={(port) => change({ port: port.trim() })}
      />
      <TestButton onPress={() => printTestPage({ pcConfig: settings().pcPrintConfig })} />
    </>
  );
});

function TestButton({ onPress }: { onPress: () => void }) {
  return <FormFooter title={t('printTestPage')} onPress={onPress} />;
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    caption: { ...text.note, marginHorizontal: 16, marginVertical: 8 },
  });
}
