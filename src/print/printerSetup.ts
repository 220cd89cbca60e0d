import { loadInBackground } from '../core/loading/loadAgain';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { isCloudScannerDevice } from '../devices/isCloudScannerDevice';
import { PrintApi } from './PrintApi';
import { PrintManager } from './PrintManager';
import { ConnectType, newPrinter, type PrintTemplate } from './PrintTemplate';
import { SceneType } from './SceneType';

/** A printer that the print server knows to be bound to this device. */
export interface PrinterRow {
  deviceType?: number | string;
  connectTypeId?: number;
  /** Of a cloud box. */
  code?: string;
  mac?: string;
  printerType?: number | string;
  /** Codes of scenes, joined by ",". */
  configScenes?: string;
}

const templates = () => PrintManager.shared().print3TemplateManager;

const sn = () => stores.userStore.user?.uniCode ?? '';

export function resolveConfigScenes(configScenes?: string): SceneType[] {
  const asked = String(configScenes ?? '').split(',');
  const scenes = Object.values(SceneType).filter((scene) => asked.includes(String(scene)));
  return scenes.length ? scenes : [SceneType.bill];
}

function getSceneName(scene: SceneType) {
  const names = {
    [SceneType.bill]: t('printSceneBill'),
    [SceneType.barcode]: t('printSceneBarcode'),
    [SceneType.box]: t('printSceneBox'),
    [SceneType.express]: t('printSceneExpress'),
  };
  return names[scene];
}

const typeFields = (printerType?: number | string) => ({
  printerTypeId: Number(printerType) || undefined,
  printerType: String(printerType ?? ''),
});

function saveForScenes(row: PrinterRow, record: Partial<PrintTemplate>, suffix: string) {
  return Promise.all(
    resolveConfigScenes(row.configScenes).map((scene) =>
      PrintApi.saveTemplate({
        ...newPrinter(),
        ...record,
        clientDeviceNo: stores.commonStore.shopId,
        scene,
        name: `${getSceneName(scene)}-${suffix}`,
      }),
    ),
  );
}

export async function fetchPrinterRows(): Promise<PrinterRow[]> {
  if (stores.commonStore.isSpecialAccount) return [];
  const { data } = await PrintApi.fetchPrinters({ sn: sn() });
  const rows: PrinterRow[] = data?.rows ?? [];
  return rows.filter((row) => !isCloudScannerDevice(row));
}

/** The printers that could be set up now; nothing when no check is needed. */
export async function checkPrinterState(): Promise<PrinterRow[] | undefined> {
  if (stores.commonStore.isSpecialAccount) return;
  if (PrintManager.shared().isPrintV3) {
    await templates().loadTemplate();
    const { localPrintTemplates, cloudBoxPrintTemplates } = templates();
    if (localPrintTemplates.length || cloudBoxPrintTemplates.length) return;
  }
  return fetchPrinterRows();
}

async function autoGenCloudBoxConfig(row: PrinterRow) {
  const { code, mac } = row;
  if (!code) throw new Error(t('cloudBoxCodeMissingCannotGeneratePrintConfig'));
  const { data } = await PrintApi.identifyPrinter({ printerMac: mac || code, sn: sn() });
  const printerType = data?.printerType || row.printerType;
  if (!printerType) throw new Error(t('cloudBoxPrinterTypeMissingCannotGeneratePrintConfig'));
  const record = { connectTypeId: ConnectType.cloudBox, code, ...typeFields(printerType) };
  await saveForScenes(row, record, code);
  await loadInBackground(() => templates().loadTemplate());
  return {
    connectTypeId: ConnectType.cloudBox,
    btPassword: '',
    testMode: 'cloudBox',
    printerCode: code,
  };
}

async function autoGenBluetoothConfig(row: PrinterRow) {
  const { mac } = row;
  if (!mac) throw new Error(t('bluetoothMacMissingCannotGeneratePrintConfig'));
  const { data } = await PrintApi.identifyPrinter({ printerMac: mac, sn: sn() });
  const record = {
    connectTypeId: ConnectType.bluetooth,
    printerMac: mac,
    ...typeFields(data?.printerType),
  };
  await saveForScenes(row, record, mac.split(':').slice(-2).join(''));
  await loadInBackground(() => templates().loadTemplate());
  return {
    connectTypeId: ConnectType.bluetooth,
    btPassword: data?.btPassword ?? '',
    testMode: 'bluetooth',
  };
}

/** Sets a bound printer up for its scenes; the caller then offers a test print. */
export async function autoGenPrintConfig(row?: PrinterRow) {
  if (!row || typeof row !== 'object') throw new Error(t('printConfigPrinterDataMissing'));
  if (isCloudScannerDevice(row)) throw new Error(t('cloudScannerCannotGeneratePrintConfig'));
  if (row.connectTypeId === ConnectType.cloudBox) return autoGenCloudBoxConfig(row);
  if (row.connectTypeId === ConnectType.bluetooth) return autoGenBluetoothConfig(row);
  throw new Error(t('printConfigUnknownConnectType'));
}
