import { Features } from '../../../src/core/rights/Features';
import type { TagTemplate } from '../../../src/print/TagTemplate';
import { allow, everybody } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session, writing } from '../../core/people/session';
import { get, insert, list, type Rec, records, update } from '../../core/records/record';
import { makeSkusNow } from '../../goods/newSkus';
import { labelTexts, samplePicture, standardTemplate } from '../labels';
import { deliver, printerOf } from '../printDelivery';

const CODE_TEMPLATE = 'codeTagTemplate';
const CODE_SETTING = 'codeTagSetting';
/** The application opens the choice of templates then. */
const NO_TEMPLATE = -93;

/** The template that the labels of the caller's shop follow. */
function shopTemplate({ shopId, ...session }: Session) {
  const templates = records('tagTemplate', { shopId }, { ...session, shopId });
  const chosen = templates.find(({ defaultFlag }) => defaultFlag) ?? templates[0];
  return (chosen ?? standardTemplate()) as unknown as TagTemplate;
}

const printLabels: Handler = (form, session) => {
  const details: Form[] = form.details ?? [];
  makeSkusNow(
    details.map(({ tenantSpuId }) => tenantSpuId),
    session,
  );
  const { language } = printerOf(form, session);
  const labels = labelTexts(details, shopTemplate(session), language, session);
  return deliver(form, labels.join(''), session);
};

const codeSetting = ({ unitId, ...session }: Session) =>
  records(CODE_SETTING, {}, { ...session, unitId })[0];

/** Labels of the goods codes that several shops share, by the template that the unit has chosen. */
const printCodeLabels: Handler = (form, session) => {
  const { details = [], templateId } = form;
  const [template] = records(CODE_TEMPLATE, { id: templateId }, session);
  if (!template) refuse('货品码模板不存在，请重新选择', NO_TEMPLATE);
  const { language } = printerOf(form, session);
  return { content: labelTexts(details, template as unknown as TagTemplate, language, session) };
};

const withPicture = (template: Rec<'codeTagTemplate'>, session: Session) => ({
  ...template,
  picture: samplePicture(template, session),
});

const chooseCodeTemplate: Handler = ({ id }, session) => {
  const { id: templateId } = get(CODE_TEMPLATE, id, session);
  const known = codeSetting(session);
  if (known) update(CODE_SETTING, known.id, { templateId }, session);
  else insert(CODE_SETTING, { templateId }, session);
  return { val: templateId };
};

export default {
  'vx-printer-tagPrint': allow(everybody, printLabels),
  'vx-printer-getTemplateInstruction': printCodeLabels,
  'vx-printer-fetchPZCodeSetting': (_form, session) => {
    const { templateId = 0 } = codeSetting(session) ?? {};
    // A shop that has such templates prints such labels.
    const usingPzcode = records(CODE_TEMPLATE, {}, session).length ? 1 : 0;
    return { templateId, usingPzcode };
  },
  'vx-printer-findPZMTemplates': list(CODE_TEMPLATE, { orderBy: 'id', each: withPicture }),
  'vx-printer-usePZMTemplate': allow(Features.tagPrint.update, writing(chooseCodeTemplate)),
} satisfies Record<string, Handler>;
