import { LanguageType, type PaperLanguage } from '../../src/print/LanguageType';
import { ConnectType, templateFrom } from '../../src/print/PrintTemplate';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { find, type Rec, records } from '../core/records/record';
import { speaksChinese, speaksSimplified, spokenNow } from '../core/texts/say';
import { checkPrinterCode, isOnline, madeDevice } from '../devices/madeDevices';
import { accountOf } from '../login/methods/login';
import { keepPaper } from './printedPapers';
import { lineWidth } from './printerTypes';

/** The older cloud printers, one for each device. */
const DEVICE_CHANNEL = 1;

/** A printer of the caller's shop, as long as it is there: a device may still know a former one. */
function templateOf(id: unknown, session: Session) {
  const template = find('printTemplate', id, session);
  return template?.shopId === session.shopId && template.flag >= 0
    ? template
    : refuse('该打印机已删除或不属于本店，请重新选择');
}

/** Their readers' devices ask for English papers, since not every print server has others for them. */
const ASKED_IN_ENGLISH = ['es', 'ja', 'ka', 'th'] as const;

/** What whoever asks reads. */
export function readersLanguage(): PaperLanguage {
  if (speaksSimplified()) return LanguageType.ZH;
  if (speaksChinese()) return LanguageType.ZH_TW;
  const known = [...ASKED_IN_ENGLISH, LanguageType.RU];
  return known.find((language) => spokenNow().startsWith(language)) ?? LanguageType.EN;
}

/** What a paper speaks. It stands in the first line, where nothing else may stand. */
export function paperLanguage(...asked: unknown[]): PaperLanguage {
  const known = Object.values(LanguageType).find((own) => own === asked.find(Boolean));
  const readers = readersLanguage();
  const isReaders = known === LanguageType.EN && ASKED_IN_ENGLISH.some((own) => own === readers);
  return isReaders ? readers : (known ?? readers);
}

/** On what a form wants something printed. */
export type AskedPrinter = Fields<
  | 'printerConfigIds'
  | 'printerConfigId'
  | 'printerType'
  | 'printLanguage'
  | 'printChannelId'
  | 'clientDeviceNo'
>;

/** How the printer that a form names prints. */
export function printerOf(form: AskedPrinter, session: Session) {
  const { printerConfigIds, printerConfigId, printerType, printLanguage } = form;
  const id = printerConfigIds ?? printerConfigId;
  const template = id ? templateOf(id, session) : undefined;
  const model = template && templateFrom(template);
  return {
    template,
    model,
    language: paperLanguage(printLanguage, model?.printLanguage),
    width: lineWidth(template?.printerTypeId ?? printerType),
  };
}

export type Printer = ReturnType<typeof printerOf>;

/** The cloud printer that a paper goes to, if it goes to one. */
function boxOf(
  { printChannelId, clientDeviceNo }: AskedPrinter,
  { template }: Printer,
  session: Session,
) {
  if (template) return template.connectTypeId === ConnectType.cloudBox ? template : undefined;
  if (Number(printChannelId) !== DEVICE_CHANNEL || !clientDeviceNo) return;
  // Who asked believes that the paper comes.
  return cloudPrinterOf(printChannelId, session) ?? refuse('请先绑定云打印机');
}

/** The cloud printer of the device from which the caller works. */
export const cloudPrinterOf = (
  printChannelId: unknown,
  session: Session,
): Rec<'cloudPrinter'> | undefined =>
  records('cloudPrinter', { clientDeviceNo: accountOf(session), printChannelId }, session)[0];

function sendToBox(
  { code }: Rec<'printTemplate' | 'cloudPrinter'>,
  markup: string,
  session: Session,
) {
  checkPrinterCode(code, session);
  const device = madeDevice(code);
  if (device && !isOnline(device)) refuse(`云盒${code}不在线，请检查电源和网络`);
  keepPaper(`云盒 ${code}`, markup);
}

/** Gives the caller what is to be printed. What is for a cloud printer is printed with that. */
export function deliver(form: AskedPrinter, content: string, session: Session) {
  const box = boxOf(form, printerOf(form, session), session);
  if (box) sendToBox(box, content, session);
  return { content };
}
