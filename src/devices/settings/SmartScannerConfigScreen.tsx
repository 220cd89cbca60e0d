/*
 * Lists the shop's cloud scanners beside the scan guns and lets the user add, reconnect, remove,
 * occupy or release one. Removing and occupying follow one path: current reloads the list, the
 * decision is made on the fresh record, the change is sent, and follow reloads again. Codes that
 * are typed, scanned here or handed over by the route all go through add, which either binds the
 * scanner or sends it to network setup first. The screen itself holds no list: it renders what the
 * shared store has.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { PagedList } from '../../components/list/PagedList';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { DefaultScanAdaptor } from '../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type CloudDevice, CloudDeviceStatus, DeviceFlag } from '../cloud/CloudDeviceStore';
import { cloudScanners } from '../cloud/cloudScanners';
import { parseCloudDeviceQr } from '../cloud/parseCloudDeviceQr';
import { isCloudDeviceOccupied, isCloudDeviceUnclaimed } from '../cloud/scannerRules';
import { isCloudScannerDevice } from '../isCloudScannerDevice';
import { ScanFooter } from '../scan/ScanFooter';
import { openCloudDeviceNetConfig } from '../setup/openCloudDeviceNetConfig';
import { ScannerFilms } from './ScannerFilms';
import { ScannerInfoCell } from './ScannerInfoCell';
import { ScannerTabs } from './ScannerTabs';

const { store } = cloudScanners;
const CHINESE = /[\u4e00-\u9fa5]/g;

const hint = (message: string) => AppAlert.alert(t('hint'), message, [{ text: t('understood') }]);

const agrees = (message: string, title?: string) =>
  asyncConfirmAlert({ title: title ?? t('hint'), message, showCancelBtn: true });

/** The scanner as the server knows it now: somebody else may have changed it meanwhile. */
async function current({ id }: CloudDevice) {
  // The search must come after the reload, since the tapped row may show an old state. When the id
  // is gone the user has already been told, so callers just stop on undefined.
  await withLoading(() => store.getDeviceList());
  const device = store.dataSource.find((one) => one.id === id);
  if (!device) hint(t('deviceNotExist'));
  return device;
}

/** Whoever changed a scanner hears the right one from now on. */
async function follow() {
  await loadInBackground(() => store.reload());
  cloudScanners.polling(true);
}

async function remove(listed: CloudDevice) {
  const device = await current(listed);
  if (!device) return;
  // Checked on the reloaded record and before the question, so nobody confirms a deletion that is
  // then refused.
  if (isCloudDeviceOccupied(device.params)) {
    hint(t('pleaseContactOccupiedAccountToDisconnectBeforeDelete'));
    return;
  }
  // An empty name counts as none here, and the code stands in for it.
  if (!(await agrees(t('confirmDeleteDevice', { name: device.name || device.code })))) return;
  await withLoading(() => store.updateDevice(device.id, undefined, DeviceFlag.DELETE));
  await follow();
}

/** Takes a scanner, or gives it back. Nobody works with two. */
async function occupyOrRelease(listed: CloudDevice) {
  const device = await current(listed);
  if (!device) return;
  const { currentScope, ownOccupiedDevices } = store;
  // includes compares by identity, so this needs the object that current returned, not the one the
  // row was drawn with.
  const isOwn = ownOccupiedDevices.includes(device);
  const canRelease = store.canRelease(device);
  // Someone who has scanner A and taps a free scanner B stops here. Tapping A itself passes, and
  // so does a scanner that canRelease allows, because that tap gives one back instead of taking a
  // second.
  if (ownOccupiedDevices.length && !isOwn && !canRelease) {
    hint(t('pleaseCancelDeviceOccupationFirst'));
    return;
  }
  if (canRelease) {
    if (!(await agrees(t('confirmCancelOccupation')))) return;
    const params = store.releaseOccupyParams(device);
    await withLoading(() => cloudScanners.updateUserOccupiedDevice(params, device.id));
    // Reached only when the server has accepted the release; a failed call throws first and leaves
    // this undone.
    cloudScanners.end();
  } else if (
    isCloudDeviceOccupied(device.params) &&
    !store.isElsewhere(device) &&
    !isCloudDeviceUnclaimed(device.params, currentScope)
  ) {
    // Three things meet here: the scanner is occupied, not elsewhere, and not unclaimed for the
    // current scope. If one of them fails, the last branch takes the scanner.
    hint(t('contactOccupiedAccountToDisconnect'));
    return;
  } else {
    const { user } = stores.userStore;
    const { userId, shopId, deviceId } = currentScope;
    // Without a user, mobile stays undefined and shopName becomes an empty string, while the ids
    // still come from the store's currentScope.
    const { mobile, shopName = '' } = user ?? {};
    const occupation = { userId, shopId, mobile, shopName, deviceId };
    await withLoading(() => cloudScanners.updateUserOccupiedDevice(occupation, device.id));
    // Comes after the awaited call, so a failed occupation does not count as a finished guide
    // step.
    NewbieTaskManager.shared().report('cloudScannerOccupyGuide', 'cloudScannerDone');
  }
  await follow();
}

const setUp = (deviceId: string, serialNo: string, model = '') =>
  openCloudDeviceNetConfig({ source: 'scanner', deviceId, serialNo, model });

/** There is a new router in the shop, or a new password. */
async function connectAgain({ code }: CloudDevice) {
  const { data } = await withLoading(() => store.getDeviceStatus(code));
  // The list entry's code serves as both device id and serial number. If the status brings no
  // data, setUp falls back to an empty model.
  await setUp(code, code, data?.deviceModel);
}

/** Binds a scanner to the shop, if it is one. One that was never on a network gets there first. */
async function add(code: string, isSure: () => Promise<boolean>, serialNo = code): Promise<void> {
  const { data } = await withLoading(() => store.getDeviceStatus(code));
  const capitals = code.toUpperCase();
  if (!data || !isCloudScannerDevice(data)) {
    // Codes may be typed in small letters. If 'qs10004' is not found, add runs again with
    // 'QS10004'; there capitals equals code, so a second miss throws instead of calling itself
    // forever.
    if (capitals !== code) return add(capitals, isSure, serialNo.toUpperCase());
    throw new Error(t('invalidScannerNumber'));
  }
  // A status without a deviceId leads to network setup, and isSure is not asked. Otherwise a
  // refusal in isSure ends quietly with nothing bound.
  if (!data.deviceId) await setUp(code, serialNo, data.deviceModel);
  else if (await isSure()) {
    await withLoading(() => store.bindPrinter(code, { checkBelong: true }));
    await loadInBackground(() => store.reload());
    const { isDone, report } = NewbieTaskManager.shared();
    if (data.code && isDone('cloudScannerNetConfigPreview')) report('cloudScannerDone');
  }
}

function typeToAdd() {
  const title = t('cloudScannerCode', { code: '' });
  PromptInputDialog.show({
    title,
    hint: title,
    noDismissWhenCheckFail: true,
    async onConfirm(text) {
      // Removes Chinese characters that were pasted along with the code: '编号 QS10004' becomes
      // 'QS10004'. If nothing is left, no request is sent.
      const code = text.replace(CHINESE, '').trim();
      // Typing the code and confirming the dialog is consent enough, so isSure does not ask again.
      // The await hands a failure back to the dialog.
      if (code) await add(code, async () => true);
    },
  });
}

function addScanned(code: string, serialNo?: string) {
  const isSure = () => agrees(t('cloudScannerCode', { code }), t('confirmBinding'));
  // An undefined serialNo triggers the default in add, which then uses the code. Nobody awaits
  // this call, so errors are shown here.
  add(code, isSure, serialNo).catch(showError);
}

function scanToAdd() {
  const adaptor = new DefaultScanAdaptor('qrcode');
  adaptor.renderFooterContent = () => <ScanFooter text={t('scanCodeOnScanner')} />;
  adaptor.setResultCb((text) => {
    const device = parseCloudDeviceQr(text);
    // Thrown before the pop below, so an unreadable code does not close the scanning page.
    if (!device) throw new Error(t('invalidScannerNumber'));
    // The scanning page goes first, so that the question asked by addScanned appears over the
    // list.
    navigationRef.pop();
    addScanned(device.deviceId, device.serialNo);
    return false;
  });
  ScanSvc.shared().scan(adaptor).catch(showError);
}

interface Params {
  /** A cloud scanner's code that was scanned elsewhere. */
  code?: string;
  serialNo?: string;
  /**
   * Opens the cloud tab without adding anything, whereas a code opens the tab and also starts the
   * binding.
   */
  scannerTab?: 'cloud';
}

/** Scan guns, and the shop's cloud scanners: who works with which, and new ones. */
export const SmartScannerConfigScreen = observer(function SmartScannerConfigScreen({
  route,
}: ScreenProps<Params | undefined>) {
  const { code, serialNo, scannerTab } = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  // Runs again when the route of an open list gets another code or serial number, so that the new
  // one is asked about too. The same pair handed over twice does not run it again. This is also
  // the first load, as the list below has autoLoad off.
  useEffect(() => {
    // A failed first load stays silent, and the binding of a handed-over code starts without
    // waiting for it.
    store.reload().catch(() => undefined);
    // It was scanned elsewhere.
    if (code) addScanned(code, serialNo);
  }, [code, serialNo]);
  // Sections without devices are filtered out before rendering, so no title stands above nothing.
  const sections = [
    { title: 'occupiedCloudScanner' as const, data: store.occupiedDevices },
    { title: 'availableCloudScanner' as const, data: store.idleDevices },
  ];
  // Searches in the order of the sections, so the marked row is the topmost one that is not
  // online. With A online and occupied, and B and C offline and idle, B is marked.
  const firstOffline = [...store.occupiedDevices, ...store.idleDevices].find(
    ({ mqttStatus }) => mqttStatus !== CloudDeviceStatus.ONLINE,
  );
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('smartScanner')} />
      <ScannerTabs isForCloud={Boolean(code) || scannerTab === 'cloud'}>
        <ScannerFilms />
        <PagedList
          store={store}
          autoLoad={false}
          emptyText={t('noDevice')}
          sections={sections.filter(({ data }) => data.length)}
          ItemSeparatorComponent={undefined}
          renderSectionHeader={({ section }) => (
            <Text style={styles.title}>{t(section.title)}</Text>
          )}
          renderItem={({ item }) => (
            <ScannerInfoCell
              store={store}
              device={item}
              isExplained={item === store.idleDevices[0]}
              isFirstOffline={item === firstOffline}
              onConnect={() => connectAgain(item).catch(showError)}
              onRemove={() => remove(item).catch(showError)}
              onToggle={() => occupyOrRelease(item).catch(showError)}
            />
          )}
        />
        <View style={styles.buttons}>
          <ConfirmButton
            style={styles.button}
            isOutlined
            text={t('inputCodeToAdd')}
            onClick={typeToAdd}
          />
          <ConfirmButton style={styles.button} text={t('scanToAdd')} onClick={scanToAdd} />
        </View>
      </ScannerTabs>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    title: {
      ...texts(theme).note,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: theme.colors.qk_primaryBackgroundColor,
    },
    buttons: { flexDirection: 'row', gap: 12, padding: 12 },
    button: { flex: 1 },
  });
}
