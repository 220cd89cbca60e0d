import { LanguageType } from '../src/print/LanguageType';
import { ConnectType } from '../src/print/PrintPrinterModel';
import { keepPaper } from './printedPapers';
import { lineWidth } from './printerTypes';
import { find, type Rec, records } from './record';
import { type Form, refuse, type Session } from './session';

/** The older cloud printers, one for each device. */
const DEVICE_CHANNEL = 1;

/** How the printer that a form names prints. */
export function printerOf(form: Form, session: Session) {
  const { printerConfigIds, printerConfigId, printerType, printLanguage } = form;
  const template = find('printTemplate', printerConfigIds ?? printerConfigId, session);
  const params = JSON.parse(template?.params ?? '{}');
  const language: LanguageType = printLanguage || params.printLanguage || LanguageType.ZH;
  return {
    template,
    params,
    language,
    width: lineWidth(template?.printerTypeId ?? printerType),
  };
}

export type Printer = ReturnType<typeof printerOf>;

/** The cloud printer that a paper goes to, if it goes to one. */
function boxOf({ printChannelId, clientDeviceNo }: Form, { template }: Printer, session: Session) {
  if (template) return template.connectTypeId === ConnectType.cloudBox ? template : undefined;
  if (Number(printChannelId) !== DEVICE_CHANNEL || !clientDeviceNo) return;
  return records('cloudPrinter', { clientDeviceNo, printChannelId }, session)[0];
}

function sendToBox({ code }: Rec, markup: string, session: Session) {
  const [known] = records('printer', { code }, session);
  if (known?.offline) refuse(`云盒${code}不在线，请检查电源和网络`);
  keepPaper(`云盒 ${code}`, markup);
}

/** Gives the caller what is to be printed. What is for a cloud printer is printed with that. */
export function deliver(form: Form, content: string, session: Session) {
  const box = boxOf(form, printerOf(form, session), session);
  if (box) sendToBox(box, content, session);
  return { content };
}
