import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { loadInBackground } from '../core/loading/loadAgain';
import { type TextKey, t } from '../core/texts/i18n';
import { navigationRef } from '../navigation/navigationRef';
import { timers } from '../platform/timers';
import { dealPrintError } from './dealPrintError';
import type { ShopTemplate, TemplateSection } from './Print3TemplateManager';
import { PrintApi, type PrintData } from './PrintApi';
import type { PrintJob } from './PrintJob';
import { PrintManager } from './PrintManager';
import { PrintMode } from './PrintMode';

const TEMPLATE_CHANNEL = 6;
const PATIENCE_MS = 3000;
const LONGEST_SECONDS = 60;
/** As long as the user hasn't said which one it is. */
const ANY_PRINTER = { id: 100, name: '' };

const manager = () => PrintManager.shared();
const templateManager = () => manager().print3TemplateManager;

function leadToSettings(message: TextKey, button: TextKey = 'toSet') {
  AppAlert.alert(t('reminder'), t(message, { name: t('printByTemplates') }), [
    { text: t('cancel') },
    { text: t(button), onPress: () => navigationRef.navigate('PrintIndexScreen') },
  ]);
}

async function chooseTemplate(sections: TemplateSection[]) {
  return (await import('./ModelView')).chooseTemplate(sections);
}

async function loadTemplates() {
  if (!templateManager().templates) await templateManager().loadTemplate();
}

const withTemplate = (job: PrintJob, template: ShopTemplate): PrintJob => ({
  ...job,
  template,
  mac: template.printerMac,
});

/** The job on the only printer there is, or on the one that the user chooses. */
async function onTemplate(job: PrintJob, sections: TemplateSection[]): Promise<PrintJob[]> {
  const templates = sections.flatMap(({ data }) => data);
  if (!templates.length) {
    leadToSettings('pleaseSetPrintModel');
    return [];
  }
  const template = templates.length > 1 ? await chooseTemplate(sections) : templates[0];
  return template ? [withTemplate(job, template)] : [];
}

async function onBluetooth(job: PrintJob): Promise<PrintJob[]> {
  const { printTemplateManager } = manager();
  if (!(await printTemplateManager.syncGetDeviceId())) return [];
  const printerType = await printTemplateManager.syncGetPrinterType();
  return [{ ...job, printerType: printerType ?? ANY_PRINTER }];
}

async function onCloudPrinter(job: PrintJob): Promise<PrintJob[]> {
  const cloudPrintConfig = await manager().printTemplateManager.syncGetCloudConfig();
  return cloudPrintConfig?.code ? [{ ...job, cloudPrintConfig }] : [];
}

/** The job on whatever this device prints with where printers have no templates. */
async function onOwnPrinters(job: PrintJob): Promise<PrintJob[]> {
  const { printTemplateManager } = manager();
  await printTemplateManager.restored;
  const { printMode, pcPrintConfig, printAlertChoosePrintModel } = printTemplateManager;
  const ways = {
    [PrintMode.LOCAL]: [onBluetooth],
    [PrintMode.CLOUD]: [onCloudPrinter],
    [PrintMode.LOCAL_AND_CLOUD]: [onBluetooth, onCloudPrinter],
    [PrintMode.PC]: [async () => [{ ...job, pcConfig: pcPrintConfig }]],
  }[printMode];
  const found = (await Promise.all(ways.map((way) => way(job)))).flat();
  if (!found.length) leadToSettings('pleaseSetPrintModel');
  if (found.length < 2 || !printAlertChoosePrintModel) return found;
  const { ActionSheet } = await import('../components/popup/ActionSheet');
  const options = [t('blePrint'), t('cloudPrint')];
  return new Promise((resolve) => {
    ActionSheet.showActionSheetWithOptions(
      { title: t('selPrinter'), options },
      (place) => resolve([found[place]]),
      () => resolve([]),
    );
  });
}

async function printersFor(job: PrintJob, sections: () => TemplateSection[]) {
  if (job.template || job.pcConfig || job.cloudPrintConfig || job.printerType) return [job];
  if (!manager().isPrintV3) return onOwnPrinters(job);
  await loadTemplates();
  return onTemplate(job, sections());
}

/** After a failure the next try knows what another device has changed or removed. */
async function noticingChanges<Result>(work: Promise<Result>): Promise<Result> {
  try {
    return await work;
  } catch (error) {
    const { templates } = templateManager();
    if (templates) loadInBackground(() => templateManager().loadTemplate());
    throw error;
  }
}

const print = (job: PrintJob) => noticingChanges(manager().print(job));

/** Each printer gets its paper, also when another one fails; the first failure is told. */
async function printAll(jobs: PrintJob[]) {
  let slow: ReturnType<typeof Toast.innerShow> | undefined;
  // A printer that is off is looked for much longer than anybody waits without a word.
  const stopWaiting = timers.start(PATIENCE_MS, () => {
    slow = Toast.innerShow(t('stillPrinting'), LONGEST_SECONDS, false, 'text');
  });
  const results = await Promise.allSettled(jobs.map(print));
  stopWaiting();
  slow?.destroy();
  const failed = results.find((result) => result.status === 'rejected');
  if (failed) throw failed.reason;
}

/** What screens print with. It asks which printer where there are several. */
export const BillPrintSvc = {
  /**
   * Prints a saved bill: `{ printType: 'bill', billType, billSubType, id }`. Nobody waits for it, and
   * it tells the user itself what went wrong. With `isSale` labels for its boxes are offered, too.
   */
  async printBill(job: PrintJob, isSale = false): Promise<void> {
    try {
      const jobs = await printersFor(job, () =>
        isSale ? templateManager().billAndBoxPrintSections : templateManager().billPrintSections,
      );
      if (!jobs.length) return;
      const toast = Toast.innerShow(t('nowPrinting'), undefined, false, 'text');
      await printAll(jobs).catch((error) => {
        // Nobody could read beneath it what went wrong.
        toast.destroy();
        throw error;
      });
    } catch (error) {
      await dealPrintError(error as Error);
    }
  },

  /**
   * Prints labels: `{ printType: 'tag', extParams: { printItems } }`. The caller shows its failure.
   * Gives false when there was no printer to do it, which the user has heard.
   */
  async printTag(job: PrintJob): Promise<boolean> {
    const jobs = await printersFor(job, () => templateManager().tagPrintSections);
    await printAll(jobs);
    return jobs.length > 0;
  },

  /** The paper of a sale as a picture in `data.val`; nothing after the user heard that none is set up. */
  async previewBill(id: number): Promise<{ data: PrintData } | undefined> {
    await loadTemplates();
    const [template] = templateManager().billPrintTemplate ?? [];
    if (!template) {
      leadToSettings('pleaseSetPrintModel');
      return;
    }
    const picture = PrintApi.salesBillPrintPreview({
      jsonParam: {
        id,
        printerType: template.printerTypeId,
        printerConfigIds: template.id,
        printChannelId: TEMPLATE_CHANNEL,
      },
    });
    return noticingChanges(picture);
  },

  /** Prints the waybill of a sale. In silence it asks nothing, shows nothing and throws every failure. */
  async doPrintExpress(job: PrintJob, { silent = false } = {}): Promise<void> {
    const { isPrintV3 } = manager();
    kzlog(`[快递面单]⓪触发打印 billId(id)->${job.id} silent->${silent} isPrintV3->${isPrintV3}`);
    if (!isPrintV3) {
      if (silent) throw new Error(t('pleaseChangeNewPrintMode', { name: t('printByTemplates') }));
      leadToSettings('pleaseChangeNewPrintMode', 'goToSwitch');
      return;
    }
    try {
      if (!silent) Toast.loading(t('nowPrinting'));
      await loadTemplates();
      const sections = templateManager().expressPrintSections;
      let template: ShopTemplate | undefined = sections[0]?.data[0];
      if (!template && silent) throw new Error(t('pleaseSetPrintModel'));
      if (!template) {
        Toast.dismiss();
        leadToSettings('pleaseSetPrintModel');
        return;
      }
      if (!silent && sections.flatMap(({ data }) => data).length > 1) {
        Toast.dismiss();
        template = await chooseTemplate(sections);
        if (!template) return;
        Toast.loading(t('nowPrinting'));
      }
      const { printerMac, scene, printerTypeId, connectTypeId } = template;
      kzlog(
        `[快递面单]⓪选中模板 mac->${printerMac} scene->${scene} printerTypeId->${printerTypeId} connectTypeId->${connectTypeId}`,
      );
      await print(withTemplate(job, template));
      if (!silent) Toast.dismiss();
    } catch (error) {
      kzlog(`打印(printExpress)：${(error as Error).message}`);
      if (silent) throw error;
      Toast.dismiss();
      await dealPrintError(error as Error);
    }
  },

  /** For many waybills one after another: the caller keeps what became of each. */
  printExpressInLoop: (job: PrintJob) => BillPrintSvc.doPrintExpress(job, { silent: true }),
};
