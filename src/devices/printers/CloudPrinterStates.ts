import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { getPrintTemplateScope } from '../../print/Print3TemplateManager';
import {
  askPrinterService,
  type CloudDevice,
  CloudDeviceStatus,
  printerServiceParams,
} from '../cloud/CloudDeviceStore';
import { DeviceType } from '../isCloudScannerDevice';

type PrinterRow = Partial<Pick<CloudDevice, 'code' | 'mqttStatus'>>;

const KNOWN: unknown[] = Object.values(CloudDeviceStatus);
const MOST_PRINTERS = 100;

export const buildCloudPrinterStatusMap = (rows: PrinterRow[] = []) =>
  new Map(
    rows.flatMap(({ code, mqttStatus }): [string, string][] =>
      code && mqttStatus && KNOWN.includes(mqttStatus) ? [[code, mqttStatus]] : [],
    ),
  );

async function fetchRows(deviceType: number) {
  const { data } = await askPrinterService<{ rows?: PrinterRow[] }>(
    'vx-printer-device-config-list',
    {
      ...printerServiceParams(deviceType),
      pageSize: MOST_PRINTERS,
      pageNo: 1,
      wrapper: true,
      showOnline: 1,
    },
  );
  return data?.rows ?? [];
}

/** Some services keep printers apart, others list them with the scanners only: one answer is enough. */
async function fetchStatuses() {
  const kinds = [DeviceType.SCAN, DeviceType.PRINT];
  const answers = await Promise.all(kinds.map((kind) => fetchRows(kind).catch(() => [])));
  return buildCloudPrinterStatusMap(answers.flat());
}

/** Which of the shop's cloud printers are on. One that nobody knows anything of has no state. */
export class CloudPrinterStates {
  byCode = new Map<string, string>();
  private readonly reads = new NewestRequest();
  private scope = '';

  constructor() {
    makeAutoObservable<CloudPrinterStates, 'reads' | 'scope'>(this, {
      byCode: observableRef,
      reads: false,
      scope: false,
    });
  }

  /** A question that is still under way for the same shop isn't asked twice. */
  async load() {
    const scope = getPrintTemplateScope();
    if (this.reads.isRunning && scope === this.scope) return;
    this.scope = scope;
    await this.reads.run(async (isNewest) => {
      const found = await fetchStatuses();
      if (!isNewest()) return;
      runInAction(() => {
        this.byCode = found;
      });
    });
  }

  /** Nobody looks any more. */
  leave() {
    this.reads.drop();
  }
}
