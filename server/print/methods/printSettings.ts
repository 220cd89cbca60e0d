import { Features } from '../../../src/core/rights/Features';
import { nameLimit } from '../../../src/core/texts/nameLimit';
import { PRINT_COLUMNS } from '../../../src/print/printColumns';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { addOrEdit, allow, everybody, may, need } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { get, listRecords, records, save, update } from '../../core/records/record';
import { type AskedLabel, checkLabel } from '../checkLabel';
import { printSettingsOf, savePrintSettings } from '../printSettings';

const { tagPrint } = Features;
const MOST_TEMPLATES = 5;
/** In a template's name. */
const MOST_CHARACTERS = 6;

/** What the form says of the columns that there are. */
const knownColumns = (given: Record<string, Fields<'enable' | 'weight' | 'font'>>) =>
  Object.fromEntries(
    PRINT_COLUMNS.flatMap(({ serverKey }) => {
      const own = given[serverKey];
      if (!own) return [];
      const weight = Math.max(0, Number(own.weight) || 0);
      return [[serverKey, { enable: Boolean(own.enable), weight, font: Number(own.font) || 0 }]];
    }),
  );

/** What stands on everybody's receipts, such as an account to pay to, is the shop's own word. */
function checkWords(
  printBillType: string,
  given: Fields<'printTitle' | 'printFooter'>,
  session: Session,
) {
  const { setting } = printSettingsOf(printBillType, session);
  const isChanged = (['printTitle', 'printFooter'] as const).some(
    (name) => String(given[name] ?? '') !== String(setting[name] ?? ''),
  );
  if (isChanged) need(Features.funcSetting.setting, session);
}

const saveSetting: Handler<
  Fields<
    | 'printBillType'
    | 'setting'
    | 'columns'
    | 'enableSeparateLinePrint'
    | 'ticketPaperInterval'
    | 'numberOfPageNotPrintBarcode'
  >
> = (form, session) => {
  const { printBillType, ...values } = form;
  const setting = form.setting ?? {};
  if (!printBillType) refuse('缺少单据类型');
  const count = Number(setting.printCount ?? 1);
  if (!(count >= 1 && count <= 4)) refuse('打印份数为1到4');
  checkWords(String(printBillType), setting, session);
  savePrintSettings(
    {
      printBillType: String(printBillType),
      columns: knownColumns(form.columns ?? {}),
      setting,
      enableSeparateLinePrint: Boolean(values.enableSeparateLinePrint),
      ticketPaperInterval: Number(values.ticketPaperInterval) || 1,
      numberOfPageNotPrintBarcode: Number(values.numberOfPageNotPrintBarcode) || 0,
    },
    session,
  );
  return {};
};

const templatesOf = (session: Session) =>
  records('tagTemplate', { shopId: session.shopId }, session);

/** How another shop's labels look is its own affair. */
function templateOf(id: unknown, session: Session) {
  const template = get('tagTemplate', id, session);
  return template.shopId === session.shopId ? template : refuse('该标签模板属于其他店铺');
}

/** The other templates of the shop step back. */
function makeDefault(id: number, session: Session) {
  for (const other of templatesOf(session)) {
    if (other.id !== id && other.defaultFlag) {
      update('tagTemplate', other.id, { defaultFlag: 0 }, session);
    }
  }
}

function checkTemplate(form: AskedLabel & Fields<'id' | 'defaultFlag'>, session: Session) {
  const { id, name } = form;
  const checked = checkLabel(form);
  const longest = nameLimit(String(name), MOST_CHARACTERS);
  if (String(name).length > longest) refuse(`名称不超过${longest}个字`);
  if (Number(id) > 0) templateOf(id, session);
  else if (templatesOf(session).length >= MOST_TEMPLATES) refuse('最多5个标签模板');
  // Who may only add templates doesn't change by which one the shop prints.
  const isDefault = Number(form.defaultFlag) === 1 && may(tagPrint.update, session);
  if (isDefault) makeDefault(Number(id), session);
  return { ...checked, shopId: session.shopId, defaultFlag: isDefault ? 1 : 0 };
}

const setDefault: Handler = ({ id }, session) => {
  const template = templateOf(id, session);
  makeDefault(template.id, session);
  update('tagTemplate', template.id, { defaultFlag: 1 }, session);
  return { val: template.id };
};

/** The one asked for, or the one that the shop's labels follow. */
const loadTemplate: Handler = ({ id }, session) => {
  if (Number(id) > 0) return templateOf(id, session);
  const templates = templatesOf(session);
  return templates.find(({ defaultFlag }) => defaultFlag) ?? templates[0];
};

export default {
  'vx-printer-getPrintSetting': ({ printBillType }, session) =>
    printSettingsOf(String(printBillType), session),
  'vx-printer-savePrintSetting': allow(everybody, writing(saveSetting)),
  'vx-printer-fetchTagTemplates': ({ shopId = 0 }, session) =>
    listRecords('tagTemplate', { shopId: shopId || session.shopId }, session, { orderBy: 'id' }),
  'vx-printer-getTagTemplate': loadTemplate,
  'vx-printer-saveTagTemplate': allow(
    addOrEdit(tagPrint.add, tagPrint.update),
    save(
      'tagTemplate',
      'shopId name width high marginTop leftSize lineMarginBottom contrast speed printCount printCountByStockNum defaultFlag fields',
      checkTemplate,
    ),
  ),
  'vx-printer-setDefaultTagTemplate': allow(tagPrint.update, writing(setDefault)),
} satisfies Handlers;
