import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { addOrEdit, allow, everybody } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { get, insert, list, type Rec, records, save, update } from '../../core/records/record';
import { makeSkusNow } from '../../goods/newSkus';
import { type AskedLabel, checkLabel } from '../checkLabel';
import { type LabelLine, labelTexts, samplePicture, standardTemplate } from '../labels';
import type { AskedPrinter } from '../printDelivery';
import { deliver, printerOf } from '../printDelivery';

const CODE_TEMPLATE = 'codeTagTemplate';
const CODE_SETTING = 'codeTagSetting';
/** The application opens the choice of templates then. */
const NO_TEMPLATE = -93;

/** The template that the labels of the caller's shop follow. */
function shopTemplate({ shopId, ...session }: Session) {
  const templates = records('tagTemplate', { shopId }, { ...session, shopId });
  const chosen = templates.find(({ defaultFlag }) => defaultFlag) ?? templates[0];
  return chosen ?? standardTemplate();
}

type AskedLabels = Fields<'details' | 'templateId'> & AskedPrinter;

/** Labels for the goods that a form lists, printed where it says. */
function print(form: AskedLabels, template: AskedLabel & Fields<'fields'>, session: Session) {
  const details: LabelLine[] = form.details ?? [];
  makeSkusNow(
    details.map(({ tenantSpuId }) => tenantSpuId),
    session,
  );
  const { language } = printerOf(form, session);
  const labels = labelTexts(details, template, language, session);
  deliver(form, labels.join(''), session);
  return labels;
}

const printLabels: Handler<AskedLabels> = (form, session) => ({
  content: print(form, shopTemplate(session), session).join(''),
});

const codeSetting = ({ unitId, ...session }: Session) =>
  records(CODE_SETTING, {}, { ...session, unitId })[0];

/** Labels of the goods codes that several shops share, by the template that the unit has chosen. */
const printCodeLabels: Handler<AskedLabels> = (form, session) => {
  const [template] = records(CODE_TEMPLATE, { id: form.templateId }, session);
  if (!template) refuse('货品码模板不存在，请重新选择', NO_TEMPLATE);
  return { content: print(form, template, session) };
};

const withPicture = (template: Rec<'codeTagTemplate'>, session: Session) => ({
  ...template,
  picture: samplePicture(template, session),
});

/** By number 0 none of them: labels follow the templates of their shop again. */
const chooseCodeTemplate: Handler = ({ id }, session) => {
  const templateId = Number(id) === 0 ? 0 : get(CODE_TEMPLATE, id, session).id;
  const known = codeSetting(session);
  if (known) update(CODE_SETTING, known.id, { templateId }, session);
  else insert(CODE_SETTING, { templateId }, session);
  return { val: templateId };
};

/** Who tries a first one goes on printing as before, until he chooses it. */
function checkCodeTemplate(form: AskedLabel, session: Session) {
  const isFirst = !codeSetting(session) && !records(CODE_TEMPLATE, {}, session).length;
  if (isFirst) insert(CODE_SETTING, { templateId: 0 }, session);
  return checkLabel(form);
}

export default {
  'vx-printer-tagPrint': allow(everybody, printLabels),
  'vx-printer-getTemplateInstruction': printCodeLabels,
  'vx-printer-fetchPZCodeSetting': (_form, session) => {
    const known = codeSetting(session);
    // Where nobody has chosen yet, a shop that has such templates prints such labels.
    const isUsing = known ? known.templateId : records(CODE_TEMPLATE, {}, session).length;
    return { templateId: known?.templateId ?? 0, usingPzcode: isUsing ? 1 : 0, makesTemplates: 1 };
  },
  'vx-printer-findPZMTemplates': list(CODE_TEMPLATE, { orderBy: 'id', each: withPicture }),
  'vx-printer-savePZMTemplate': allow(
    addOrEdit(Features.tagPrint.add, Features.tagPrint.update),
    save(CODE_TEMPLATE, 'name width high printCount fields', checkCodeTemplate),
  ),
  'vx-printer-usePZMTemplate': allow(Features.tagPrint.update, writing(chooseCodeTemplate)),
} satisfies Handlers;
