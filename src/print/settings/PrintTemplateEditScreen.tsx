import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormScroll } from '../../components/form/FormScroll';
import { Stepper } from '../../components/form/Stepper';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { jumpToScan } from '../../components/scan/jumpToScan';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import { spaced } from '../../core/texts/punctuation';
import { parseCloudDeviceQr } from '../../devices/cloud/parseCloudDeviceQr';
import { savePrinterAndCheckNetwork } from '../../devices/printers/savePrinterAndCheckNetwork';
import { openCloudDeviceNetConfig } from '../../devices/setup/openCloudDeviceNetConfig';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BluetoothDevice } from '../bluetooth/Connection';
import { LanguageType } from '../LanguageType';
import type { ShopTemplate } from '../Print3TemplateManager';
import type { ConnectType } from '../PrintTemplate';
import { printBillTypeOf } from '../printSettings';
import { SceneType } from '../SceneType';
import { ButtonSwitch } from './ButtonSwitch';
import { checkPrinter } from './checkPrinter';
import { PrintTemplateEditStore } from './PrintTemplateEditStore';
import { printedBills } from './printedBills';
import { sceneLabel } from './sceneLabel';

interface Params {
  template?: ShopTemplate;
  /** Of a new printer. */
  connectTypeId?: (typeof ConnectType)[keyof typeof ConnectType];
  code?: string;
}

const SCENES = [SceneType.bill, SceneType.barcode, SceneType.box];
/** Waybills come from a printer beside the packer. */
const SCENES_NEARBY = [...SCENES, SceneType.express];

const MOST_COPIES = 9;
/** Seconds; 0 for what the shop has set for the bill. */
const PAUSES = [0, 1, 2, 3, 4, 5];

/** The printer is saved, but hears of no bill before it has a network. */
const wantsNetwork = () =>
  asyncConfirmAlert({
    message: t('cloudNetConfigPrinterNotConfigured'),
    confirmBtnTxt: t('cloudNetConfigGoConfigure'),
    showCancelBtn: true,
  });

/** Sets a printer up: how it is reached, and what it prints. */
export const PrintTemplateEditScreen = observer(function PrintTemplateEditScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { template, connectTypeId = template?.connectTypeId, code } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PrintTemplateEditStore(connectTypeId, template, code));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const isSaving = useRef(false);
  const { model } = store;
  const scenes = store.isCloudBox ? SCENES : SCENES_NEARBY;

  useEffect(() => {
    loadInBackground(() => store.loadTypes());
    loadInBackground(() => store.loadShopCopies());
    if (code) store.takeCode(code);
  }, [store, code]);

  async function save() {
    if (isSaving.current) return;
    isSaving.current = true;
    const isSameSession = captureSession();
    const isHere = () => navigation.isFocused() && isSameSession();
    try {
      await store.typeSearch;
      if (store.problem) {
        Toast.show(store.problem);
        return;
      }
      const printer = { ...model, isNew: !model.id, code: model.code?.trim() };
      const device = await withLoading(() =>
        savePrinterAndCheckNetwork(printer, () => store.save()),
      );
      if (!isHere()) return;
      if (!device) Toast.success(t('templateSaveSuccess'));
      const goesOn = device && (await wantsNetwork());
      if (!isHere()) return;
      navigation.goBack();
      if (goesOn) openCloudDeviceNetConfig(device).catch(showError);
    } catch (error) {
      if (isHere()) showError(error);
    } finally {
      isSaving.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(store.isCloudBox ? 'cloudBoxPrint' : 'blePrint')}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          {store.isCloudBox ? (
            <CloudBoxRow store={store} />
          ) : (
            <BluetoothRow store={store} {...props} />
          )}
          <SeparatorLine />
          <TypeRow store={store} />
          <SeparatorLine />
          <FormEditorCell
            title={t('configName')}
            value={model.name}
            placeholder={t('pleaseInputConfigName')}
            maxLength={longestName(20)}
            onValueChange={(name) => store.setTemplateName(name)}
          />
          <SeparatorLine height={10} transparent />
          <FormEditorBaseCell1 title={t('printType')}>
            <View style={styles.atEnd}>
              <ButtonSwitch
                options={scenes.map(sceneLabel)}
                activeIndex={scenes.indexOf(model.scene as SceneType)}
                onChange={(place) => store.change({ scene: scenes[place] })}
              />
            </View>
          </FormEditorBaseCell1>
          {model.scene === SceneType.barcode ? <LabelRows store={store} /> : null}
          {model.scene === SceneType.bill ? <CopyRows store={store} /> : null}
        </FormScroll>
        <FormFooter title={t('save')} onPress={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: PrintTemplateEditStore;
}

const CloudBoxRow = observer(function CloudBoxRow({ store }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const scan = () =>
    jumpToScan({
      params: {
        didReceivedData(code, done) {
          done(false);
          store.takeCode(parseCloudDeviceQr(code)?.deviceId ?? code);
        },
      },
    });
  return (
    <FormEditorCell
      required
      title={t('cloudBoxCode')}
      value={store.model.code}
      placeholder={t('pleaseSetCloudBoxCode')}
      onValueChange={(code) => store.takeCode(code)}
      accessoryView={
        <DebouncedTouchable
          style={styles.scan}
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('scan')}
          onPress={scan}
        >
          <IconFont name="ic_scan" size={20} color={colors.qk_primaryColor} />
        </DebouncedTouchable>
      }
    />
  );
});

const BluetoothRow = observer(function BluetoothRow(props: RowProps & ScreenProps) {
  const { store, navigation } = props;

  async function choose(device: BluetoothDevice) {
    const { mac, printerType, configScenes } = await checkPrinter(device);
    const { model } = store;
    store.change({
      printerMac: mac,
      name: model.name || device.name || '',
      printerTypeId: Number(printerType) || model.printerTypeId,
      scene: store.sceneFor(configScenes),
    });
  }

  return (
    <FormEditorCell
      required
      title={t('selPrinter')}
      value={store.model.printerMac}
      placeholder={t('pleaseSelPrinterTip')}
      onPress={() => navigation.navigate('PrinterPairScreen', { onSelect: choose })}
    />
  );
});

const TypeRow = observer(function TypeRow({ store }: RowProps) {
  async function choose() {
    const { printerTypeId } = store.model;
    try {
      await withLoading(async () => {
        await store.typeSearch;
        if (!store.types.allPrinterTypes.length) await store.loadTypes();
      });
    } catch (error) {
      showError(error);
      return;
    }
    // This tap had ended the printer's code, by which its type was found.
    if (store.model.printerTypeId !== printerTypeId) return;
    const types = store.types.dataSource;
    ActionSheet.showActionSheetWithOptions(
      { title: t('selPrinterType'), options: types.map(({ name }) => name) },
      (place) => store.change({ printerTypeId: types[place].id }),
    );
  }
  return (
    <FormEditorCell
      required
      title={t('selPrinterType')}
      value={store.printerTypeName}
      placeholder={t('pleaseSelPrinterType')}
      onPress={choose}
    />
  );
});

const LabelRows = observer(function LabelRows({ store }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const options = [
    { key: store.usualLanguage, title: t('default') },
    { key: LanguageType.KO, title: t('korean') },
  ];
  return (
    <>
      {store.isCloudBox ? <Text style={styles.note}>{t('notSupCloudBoxPrintLabel')}</Text> : null}
      <SeparatorLine height={10} transparent />
      <FormRadioCell
        title={t('printLanguage')}
        options={options}
        selectedItem={store.model.printLanguage}
        onValueChanged={(printLanguage) => store.change({ printLanguage })}
      />
      <Text style={styles.note}>{t('printLanguageHint')}</Text>
    </>
  );
});

/** How many papers come out of this printer, and how fast. */
const CopyRows = observer(function CopyRows({ store }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { pauseTime } = store.model;
  const pauseText = (seconds: number) => (seconds ? spaced(seconds, t('second')) : t('default'));

  function choosePause() {
    const options = PAUSES.map(pauseText);
    ActionSheet.showActionSheetWithOptions({ title: t('tPIntervalTime'), options }, (place) =>
      store.change({ pauseTime: PAUSES[place] }),
    );
  }

  return (
    <>
      <SeparatorLine height={10} transparent />
      <FormEditorCell
        title={t('tPIntervalTime')}
        value={pauseText(pauseTime)}
        onPress={choosePause}
      />
      <Text style={styles.note}>{t('copiesOfEachBill')}</Text>
      {printedBills.map(({ billType, title }) => {
        const code = printBillTypeOf(billType);
        const count = store.copiesOf(code);
        return (
          <FormEditorBaseCell1 key={code} title={t(title)}>
            <View style={styles.atEnd}>
              <Text style={styles.count}>{count}</Text>
              <Stepper
                title={t(title)}
                num={count}
                maxNum={MOST_COPIES}
                onValueChange={(step) => store.setCopies(code, Math.max(count + step, 1))}
              />
            </View>
          </FormEditorBaseCell1>
        );
      })}
    </>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    note: { ...text.note, marginHorizontal: 16, marginVertical: 10 },
    atEnd: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
    scan: { marginLeft: 10 },
    count: { ...text.amount, minWidth: 32, textAlign: 'center' },
  });
}
