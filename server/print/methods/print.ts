import { ConnectType } from '../../../src/print/PrintTemplate';
import { SceneType } from '../../../src/print/SceneType';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, everybody } from '../../core/people/rights';
import {
  CodedAnswer,
  type Handler,
  refuse,
  type Session,
  writing,
} from '../../core/people/session';
import { get, insert, listRecords, type Rec, save, update } from '../../core/records/record';
import { say, speaksChinese } from '../../core/texts/say';
import { checkPrinterCode, madeDevice } from '../../devices/madeDevices';
import { accountOf } from '../../login/methods/login';
import { cloudPrinterOf } from '../printDelivery';
import { BLUETOOTH_PRINTERS, PRINTER_TYPES, scenesOf } from '../printerTypes';

const ALL_TYPES = 2;

const templateName = ({ scene, printerTypeId }: Rec<'printTemplate'>) => {
  const type = PRINTER_TYPES.find(({ id }) => id === Number(printerTypeId))?.name ?? '';
  const names: Record<number, string> = { 1: '小票', 2: '标签', 4: '箱唛', 8: '快递面单' };
  return [type, names[Number(scene)]]
    .map((word) => say(word ?? ''))
    .join(speaksChinese() ? '' : ': ');
};

const shownTemplate = (template: Rec<'printTemplate'>) => ({
  ...template,
  hideUsers: template.hideUsers ?? [],
  templateName: templateName(template),
});

/** Who has no printer for receipts yet can look at them all the same: this one prints nowhere. */
const RECEIPT_TO_LOOK_AT = { scene: SceneType.bill };

const printersOfShop: HandlerOf<'vx-printer-fetchPrintPrinter'> = (form, session) => {
  const { rows, ...sums } = listRecords('printTemplate', form, session, {
    orderBy: 'id',
    each: shownTemplate,
    where: { clientDeviceNo: session.shopId },
  });
  const hasReceipts = rows.some(({ scene }) => Number(scene) === SceneType.bill);
  return { ...sums, rows: hasReceipts ? rows : [...rows, RECEIPT_TO_LOOK_AT] };
};

/** Another shop's printers are its own affair. */
function templateOf(id: unknown, session: Session) {
  const template = get('printTemplate', id, session);
  return template.shopId === session.shopId ? template : refuse('该打印机属于其他店铺');
}

/** What its form leaves out stays. */
const templateForm = (
  form: Fields<'id' | 'scene' | 'connectTypeId' | 'code'>,
  session: Session,
) => {
  const known = Number(form.id) > 0 ? templateOf(form.id, session) : undefined;
  if (!known && !form.scene) refuse('请选择打印类型');
  const { connectTypeId, code } = { ...known, ...form };
  if (Number(connectTypeId) === ConnectType.cloudBox) checkPrinterCode(code, session);
  return { ...form, shopId: session.shopId, clientDeviceNo: session.shopId };
};

const deleteTemplate: Handler = ({ id }, session) => {
  const template = templateOf(id, session);
  const { flag } = update('printTemplate', template.id, { flag: -1 }, session);
  return { val: flag };
};

const hideTemplate: Handler = ({ id, userId, hide }, session) => {
  if (Number(userId) !== session.userId) refuse('只能为自己启用或停用打印机');
  const { hideUsers = [] } = templateOf(id, session);
  const others = hideUsers.filter((other: unknown) => String(other) !== String(userId));
  const isHidden = [true, 1, '1', 'true'].includes(hide);
  const changed = isHidden ? [...others, Number(userId)] : others;
  update('printTemplate', Number(id), { hideUsers: changed }, session);
  return { hideUsers: changed };
};

/** A device has one cloud printer. */
const saveCloudPrinter: HandlerOf<'vx-printer-saveCloudPrinterNo'> = (form, session) => {
  const { connectTypeId, printerTypeId, printChannelId, code, checkCode } = form;
  if (!code) refuse('请输入云打印机编码');
  checkPrinterCode(code, session);
  const own = { clientDeviceNo: accountOf(session), printChannelId };
  const fields = { ...own, connectTypeId, printerTypeId, code, checkCode };
  const known = cloudPrinterOf(printChannelId, session);
  const { id } = known
    ? update('cloudPrinter', known.id, fields, session)
    : insert('cloudPrinter', fields, session);
  return { val: id };
};

/** Nothing for an address that no known printer has. */
const checkPrinter: HandlerOf<'vx-printer-checkPrinterV2'> = ({ printerMac }) => {
  // Some phones write addresses in small letters.
  const address = String(printerMac ?? '').toUpperCase();
  const printerType = madeDevice(address)?.printerType ?? BLUETOOTH_PRINTERS[address];
  if (!printerType) return new CodedAnswer(0, '', null);
  return { printerType, configScenes: scenesOf(printerType) };
};

const printerTypes: HandlerOf<'vx-printer-fetchPrinterTypes'> = ({ type = ALL_TYPES }) => ({
  rows: PRINTER_TYPES.filter(
    (known) => Number(type) === ALL_TYPES || known.type === Number(type),
  ).map((known) => ({ ...known, name: say(known.name) })),
});

/** Makers of printers offer newer firmware; this server knows of none. */
const firmware: HandlerOf<'vx-printer-firmwareCheckUpgrade'> = () => ({
  upgradeFlag: 0,
  firmwareVer: '',
});

export default {
  'vx-printer-fetchPrintPrinter': printersOfShop,
  'vx-printer-savePrintPrinter': allow(
    everybody,
    save(
      'printTemplate',
      'shopId clientDeviceNo scene printerTypeId connectTypeId printChannelId code checkCode params printCount flag',
      templateForm,
    ),
  ),
  'vx-printer-deletePrintPrinter': allow(everybody, writing(deleteTemplate)),
  'vx-printer-hidePrintPrinter': allow(everybody, writing(hideTemplate)),
  'vx-printer-checkPrinterV2': checkPrinter,
  'vx-printer-fetchPrinterTypes': printerTypes,
  'vx-printer-firmwareCheckUpgrade': firmware,
  'vx-printer-fetchCloudPrinterNo': ({ printChannelId }, session) =>
    cloudPrinterOf(printChannelId, session) ?? {},
  'vx-printer-saveCloudPrinterNo': allow(everybody, writing(saveCloudPrinter)),
} satisfies Handlers;
