/*
 * Asks the server to draw the paper for a print job and turns the answer into what the job's
 * printer takes: Base64 commands, parsed papers, or bare text for a PC. The job's kind decides the
 * path, as bills, labels and waybills each have their own request and conversion. For a bill the
 * method that drew it is remembered under the job object when the server wants to hear of the
 * printing. The later note finds it only by that same object, so a copy of the job won't do.
 */
import { BillSubType } from '../bill/BillSubType';
import { BillType } from '../bill/BillType';
import { Base64 } from '../core/Base64';
import { loadInBackground } from '../core/loading/loadAgain';
import { t } from '../core/texts/i18n';
import { operation } from '../net/operation';
import type { Papers } from './BillPrintParser';
import { PrintApi, type PrintData } from './PrintApi';
import type { PrintJob } from './PrintJob';
import { PrintLog } from './PrintLog';
import { ConnectType } from './PrintTemplate';
import { SceneType } from './SceneType';

type Draw = typeof PrintApi.saleBillPrint;

/** Data in the printer's own form: Base64 texts, or the markup itself for the program on a PC. */
export type LoadedData = [commands: string, papers?: Papers] | string;

const TEMPLATE_CHANNEL = 6;
const STANDARD_TYPE = 100;
/**
 * Printers of these types are asked whether they are done, provided that the local setting for it
 * is on as well.
 */
const TYPES_THAT_ANSWER = [270, 280, 290, 360];
const SLOW_TYPE = 360;

const printLogisOrder = operation<PrintData>('vx-logis-printLogisOrder');

/** Only what prints needs the library behind it. */
const parser = () => import('./BillPrintParser');

/**
 * Takes the whole job since some types need more than their own name to choose. A type without an
 * entry, or a times card that is neither opened nor used, gives undefined, and `loadData` then
 * throws.
 */
const methods: Partial<Record<BillType, (job: PrintJob) => Draw | undefined>> = {
  [BillType.SALE]: () => PrintApi.saleBillPrint,
  [BillType.RECEIPT]: () => PrintApi.saleBillPrint,
  [BillType.PAY]: () => PrintApi.payBillPrint,
  [BillType.TRANSFERS]: ({ extParams }) =>
    extParams?.isChain ? PrintApi.chainTransfersPrint : PrintApi.transfersPrint,
  [BillType.PURCHASE]: ({ billSubType }) =>
    billSubType === BillSubType.PURCHASE_ORDER
      ? PrintApi.purchaseOrderPrint
      : PrintApi.purchaseBillPrint,
  [BillType.ORDER]: () => PrintApi.saleOrderPrint,
  [BillType.SUMMARY]: () => PrintApi.summaryPrint,
  [BillType.RECHARGE]: () => PrintApi.rechargeBillPrint,
  [BillType.STATEMENTS]: ({ billSubType }) =>
    billSubType === BillSubType.STATEMENTS_DETAILS
      ? PrintApi.statementPrintWithDetails
      : PrintApi.statementPrintWithBatch,
  [BillType.TIMES_CARD]: ({ billSubType }) => {
    if (billSubType === BillSubType.TIMES_CARD_OPEN) return PrintApi.printTimesCardBill;
    return billSubType === BillSubType.TIMES_CARD_USE ? PrintApi.saleBillPrint : undefined;
  },
};

function billMethod(job: PrintJob): Draw | undefined {
  // A box template overrules the table: ORDER has its own drawing, and every other type, even a
  // missing one, is drawn as a box sales bill.
  if (job.template?.scene !== SceneType.box) return job.billType && methods[job.billType]?.(job);
  return job.billType === BillType.ORDER ? PrintApi.printBoxSalesOrder : PrintApi.printBoxSalesBill;
}

/** The first that says something. */
function textOf(data?: PrintData | null) {
  const { content, val } = data ?? {};
  // Joining comes before the test, so `['', '']` counts as empty and `val` gets its turn. An empty
  // result means that there is nothing to print.
  return (Array.isArray(content) ? content.join('') : content) || val || '';
}

/** A label's text in parts: what stands in QR codes, which lie at the odd places, is UTF-8. */
const labelParts = (text: string) => text.split(/(BARCODE QR[\s\S]*?ENDQR)/);

/** The server itself sends what it draws to a cloud printer. */
export const isByServer = ({ template, cloudPrintConfig }: PrintJob) =>
  template?.connectTypeId === ConnectType.cloudBox || Boolean(cloudPrintConfig);

/** Gets papers from the print server, in the form that the job's printer takes. */
export class PrintDataLoader {
  /** How the server hears of papers that have come out, where it waits for that. */
  private readonly awaited = new WeakMap<PrintJob, Draw>();

  /**
   * Also serves tasks that another device sends, which arrive as markup and never pass through
   * `loadData`.
   */
  readonly billParser = {
    parseXml: async (markup: string) => (await parser()).BillPrintParser.parseXml(markup),
  };

  /** Asks a printer to answer with "S" and the character n once it is done. */
  sprtPrintCheck = (n: number) => Base64.encodeBytes(Uint8Array.of(0x10, 0x07, n));

  /**
   * An unknown type becomes NaN, which isn't in the list, so such a printer is never asked.
   */
  canCheckDone = (printerTypeId?: number) => TYPES_THAT_ANSWER.includes(Number(printerTypeId));

  printSpeed({ template, printerType }: PrintJob) {
    return (printerType?.id ?? template?.printerTypeId) === SLOW_TYPE ? 2 : 4;
  }

  async encode(text: string) {
    return Base64.encodeBytes((await parser()).labelBytes(text));
  }

  /**
   * A test page goes first, whatever `printType` says. A bill without a method matches none of the
   * later cases and ends at the error.
   */
  async loadData(job: PrintJob): Promise<LoadedData> {
    if (job.isPrintTest) return this.loadBillData(job, PrintApi.printTest);
    const method = job.printType === 'bill' ? billMethod(job) : undefined;
    if (method) return this.loadBillData(job, method);
    if (job.printType === 'tag') return this.loadTagData(job);
    if (job.printType === 'express') return this.loadLogisData(job);
    throw new Error('没有实现');
  }

  /**
   * Later spreads win: with both a template and a cloud printer, the channel is the cloud
   * printer's and not 6. A test page gets nothing but the one id.
   */
  genCommonParams(job: PrintJob) {
    const { template, printerType, cloudPrintConfig, mac, isPrintTest } = job;
    if (isPrintTest) {
      // A paired printer has no template that says how wide its paper is.
      return template ? { printerConfigId: template.id } : { printerType: printerType?.id };
    }
    return {
      printerType:
        template?.printerTypeId ??
        printerType?.id ??
        cloudPrintConfig?.printerTypeId ??
        STANDARD_TYPE,
      ...(template && {
        printChannelId: TEMPLATE_CHANNEL,
        printerConfigIds: template.id,
        printLanguage: template.printLanguage || 'zh',
      }),
      // By these the server knows the device's cloud printer.
      ...(cloudPrintConfig && {
        printChannelId: cloudPrintConfig.printChannelId,
        clientDeviceNo: cloudPrintConfig.clientDeviceNo,
      }),
      printCommand: true,
      ...(mac && { printerMac: mac }),
      ...(!isByServer(job) && { waitsForPrinter: 1 }),
    };
  }

  /**
   * Decides between parsing markup and merely encoding text. A given `printerType` counts as
   * Bluetooth even without a template.
   */
  needParseData({ template, printerType }: PrintJob) {
    const isBluetooth = Boolean(printerType) || template?.connectTypeId === ConnectType.bluetooth;
    return isBluetooth && template?.scene !== SceneType.box;
  }

  async loadBillData(job: PrintJob, method: Draw): Promise<LoadedData> {
    const start = Date.now();
    const { jsonParam, ...fields } = job.extParams ?? {};
    // The job's own `jsonParam` comes last and may replace any common parameter, even the id. Its
    // other extra parameters travel beside `jsonParam`, not inside it.
    const { data } = await method({
      ...fields,
      jsonParam: { ...this.genCommonParams(job), id: job.id, ...jsonParam },
    });
    PrintLog.log('数据获取耗时->', Date.now() - start);
    if (data?.waitsForPrinter) this.awaited.set(job, method);
    const text = textOf(data);
    // `PrintManager` takes an empty first element for "nothing to print" and throws before
    // anything is written.
    if (!text) return [''];
    if (job.pcConfig) return text;
    // Labels are commands already, also on their test page.
    const isLabel = job.template?.scene === SceneType.barcode;
    if (isLabel || !this.needParseData(job)) return [await this.encode(text)];
    return this.billParser.parseXml(text);
  }

  /** The paper is there, and the next one needn't wait. A note that arrives twice says the same. */
  notePrinted(job: PrintJob) {
    // A job that the server doesn't wait for has no entry and is passed over. The note goes to the
    // method that drew the paper, with `isPrinted` in place of the form.
    const note = this.awaited.get(job);
    if (note) loadInBackground(() => note({ jsonParam: { id: job.id, isPrinted: 1 } }));
  }

  async loadTagData(job: PrintJob): Promise<LoadedData> {
    const start = Date.now();
    const { printItems = [], isPZCode, pzCodeTemplateId } = job.extParams ?? {};
    // Three labels of one size stay one entry with `num` and `printNum` 3. Entries of zero or less
    // drop out.
    const details = printItems
      .filter(({ num }) => num > 0)
      .map(({ num, goodsItem: { tenantSpuId, colorID: colorId, sizeID: sizeId } }) => ({
        tenantSpuId,
        colorId,
        sizeId,
        num,
        printNum: num,
      }));
    // Thrown before the request, so the server is never asked to draw an empty list.
    if (!details.length) throw new Error(t('nothingToPrint'));
    const common = { ...this.genCommonParams(job), details };
    const { data } = isPZCode
      ? await PrintApi.getTemplateInstruction({
          jsonParam: { ...common, templateId: pzCodeTemplateId },
        })
      : await PrintApi.tagPrint({ jsonParam: common });
    PrintLog.log('数据获取耗时->', Date.now() - start);
    const text = textOf(data);
    if (job.pcConfig) return text;
    if (!text) return [''];
    // An answer in several pieces is encoded as a whole, without setting QR codes apart.
    if (isPZCode && Array.isArray(data.content)) return [await this.encode(text)];
    const { labelBytes } = await parser();
    // Splitting "a", a QR block and "b" gives places 0, 1 and 2, and only place 1 becomes UTF-8. A
    // text that starts with a QR block yields an empty place 0, so the odd places still hold.
    const bytes = labelParts(text).flatMap((part, place) => [
      ...(place % 2 ? new TextEncoder().encode(part) : labelBytes(part)),
    ]);
    return [Base64.encodeBytes(Uint8Array.from(bytes))];
  }

  async loadLogisData({ id, extParams }: PrintJob): Promise<LoadedData> {
    const start = Date.now();
    const { hideSendInfoFlag } = extParams ?? {};
    // A flag of 0 is sent; only null or undefined leaves it out. The common parameters don't go
    // along here.
    const request = { billId: id, ...(hideSendInfoFlag != null && { hideSendInfoFlag }) };
    kzlog(`[快递面单]①请求参数->${JSON.stringify(request)}`);
    const { data } = await printLogisOrder(request);
    kzlog(`[快递面单]②数据获取耗时->${Date.now() - start}ms`);
    kzlog(
      `[快递面单]③返回 content长度->${data?.content?.length ?? 0} val长度->${data?.val?.length ?? 0}`,
    );
    const text = textOf(data);
    if (!text) {
      kzlog('[快递面单]⚠️content/val 均空,无本地打印指令');
      return [''];
    }
    const commands = await this.billParser.parseXml(text);
    kzlog(`[快递面单]⑤解析后 cmd(base64)长度->${commands[0].length}`);
    return commands;
  }
}
