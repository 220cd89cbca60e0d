import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import { find, insert, list, pageOf, type Rec, records, update } from '../../core/records/record';
import { inWords } from '../../core/texts/say';
import { STANDARD_CARRIERS } from '../standardCarriers';

/** The shop's own list of carriers. */
export const CARRIER = 'logistics';

const addCarrier = (
  { name, code, telephone = '', remark = '' }: Partial<Rec<'logistics'>>,
  session: Session,
) => insert(CARRIER, { name, code, telephone, remark, flag: 1 }, session);

/** Companies that the shop has already aren't doubled, but are in use again. */
const importCarriers: HandlerOf<'vx-mdm-org-logi-batchImport'> = (form, session) => {
  const known = new Map(records(CARRIER, {}, session).map((one) => [one.code, one]));
  const chosen: Fields<'logiName' | 'logiCode'>[] = Array.isArray(form.list) ? form.list : [];
  for (const { logiName: name, logiCode: code } of chosen) {
    const own = known.get(code);
    if (!own) known.set(code, addCarrier({ name, code }, session));
    else if (own.flag !== 1) update(CARRIER, own.id, { flag: 1 }, session);
  }
  return { val: chosen.length };
};

const standard: HandlerOf<'vx-config-logiscompany-list'> = (form) => ({
  rows: pageOf(STANDARD_CARRIERS, { pageSize: 15, ...form }).map(inWords),
  total: STANDARD_CARRIERS.length,
});

/** Saves one of the shop's carriers, as an organisation that brings parcels. */
export const saveCarrier: Handler = once(({ org = {} }, session) => {
  const name = String(org.name ?? '').trim() || refuse('请输入物流公司名称');
  const fields = { name, code: String(org.code ?? '').trim(), telephone: org.telephone ?? '' };
  const isTaken = ({ id, code }: Rec<'logistics'>) =>
    id !== Number(org.id) && fields.code !== '' && code === fields.code;
  if (records(CARRIER, {}, session).some(isTaken)) refuse('物流公司编码已存在');
  const all = { ...fields, remark: org.remark ?? '' };
  if (!find(CARRIER, org.id, session)) return { val: addCarrier(all, session).id };
  return { val: update(CARRIER, Number(org.id), all, session).id };
});

export default {
  'vx-mdm-org-logi-list': list(CARRIER, { orderBy: 'id', optional: ['flag'] }),
  'vx-mdm-org-logi-batchImport': allow(Features.funcSetting.setting, once(importCarriers)),
  'vx-config-logiscompany-list': standard,
} satisfies Handlers;
