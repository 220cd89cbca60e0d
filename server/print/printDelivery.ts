import { withMarksOf } from '../../src/core/texts/figureMarks';
import { LanguageType } from '../../src/print/LanguageType';
import { ConnectType, templateFrom } from '../../src/print/PrintTemplate';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { find, type Rec, records } from '../core/records/record';
import { sayFigure, speaksChinese, speaksSimplified, spokenNow } from '../core/texts/say';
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

/** One that every printer knows, and whoever asks reads. */
export function readersLanguage() {
  if (speaksSimplified()) return LanguageType.ZH;
  if (speaksChinese()) return LanguageType.ZH_TW;
  return spokenNow().startsWith('ru') ? LanguageType.RU : LanguageType.EN;
}

/** English papers are also for readers whose letters printers lack, and who know other marks. */
export const figureIn = (language: LanguageType) => (figure: string) =>
  language === LanguageType.EN && readersLanguage() === LanguageType.EN
    ? sayFigure(figure)
    : withMarksOf(language, figure);

/** It stands in the first line of a paper, where nothing else may stand. */
const languageOf = (...asked: unknown[]) =>
  Object.values(LanguageType).find((known) => known === asked.find(Boolean)) ?? readersLanguage();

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
    language: languageOf(printLanguage, model?.printLanguage),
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
