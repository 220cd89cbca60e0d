import { stores } from '../../core/stores';
import { StorageType } from '../../goods/editor/ScanStorageTypes';

/** What each style of the list offers: standard values for a scanned bill, and for a photographed ticket. */
const SWITCHES = {
  enableEditPrice: { scan: true, ai: true },
  enableEditProps: { scan: false, ai: true },
  enableBindSpu: { scan: true, ai: false },
  enableCoverSpuCode: { scan: true, ai: true },
  enableMergeJsJm: { scan: true, ai: false },
  enableSplitColorSize: { scan: true, ai: false },
  enableUseProviderBarcodeState: { scan: true, ai: true },
  notUseUpstreamPic: { scan: false, ai: false },
  enableEditNum: { scan: false, ai: false },
  enableOrderQuickReceive: { scan: false, ai: false },
};

export type ScanSwitch = keyof typeof SWITCHES;

/** A ticket has no say in these. */
const OF_SCANS: ScanSwitch[] = [
  'enableBindSpu',
  'notUseUpstreamPic',
  'enableEditNum',
  'enableOrderQuickReceive',
];

export const switchesOf = (type: StorageType) =>
  (Object.keys(SWITCHES) as ScanSwitch[]).filter(
    (name) => type === StorageType.SCAN || !OF_SCANS.includes(name),
  );

/** What the shop has set; one record serves for both ways into stock. */
export function storedScanConfig(): Record<string, unknown> {
  try {
    const config = JSON.parse(stores.commonStore.systemParam.pur_scan_code_config || '{}');
    return config && typeof config === 'object' && !Array.isArray(config) ? config : {};
  } catch {
    return {};
  }
}

export function scanUiConfig(type: StorageType): Record<ScanSwitch, boolean> {
  const stored = storedScanConfig();
  const way = type === StorageType.SCAN ? 'scan' : 'ai';
  const offered = switchesOf(type);
  return Object.fromEntries(
    (Object.keys(SWITCHES) as ScanSwitch[]).map((name) => {
      const given = offered.includes(name) ? stored[name] : undefined;
      return [name, given === undefined ? SWITCHES[name][way] : Number(given) === 1];
    }),
  ) as Record<ScanSwitch, boolean>;
}
