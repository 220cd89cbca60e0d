import { Features } from '../../../src/core/rights/Features';
import { plainName } from '../../../src/core/texts/plainName';
import { labelNameLimit } from '../../../src/customer/labels/labelNameLimit';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need } from '../../core/people/rights';
import { type Handler, refuse } from '../../core/people/session';
import { once } from '../../core/records/once';
import { get, list, listRecords, pageOf, records, saveRecord } from '../../core/records/record';
import { changeLabels, labelsOf } from '../customerLabels';
import { getParty, partyOptions } from '../parties';

const { customer } = Features;

const ofCustomer: HandlerOf<'vx-amkt-listLabelByCustId'> = (form, session) => {
  need(customer.query, session);
  const labels = labelsOf(getParty('sc_user_cust', form.custId, session), session);
  return { rows: pageOf(labels, form), total: labels.length };
};

const customersOf: HandlerOf<'vx-amkt-findByLabelId'> = (
  { labelId, orderBy, ...form },
  session,
) => {
  need(customer.query, session);
  const label = get('custLabel', labelId, session);
  const conditions = {
    ...form,
    customerLabel: label.id,
    flag: 1,
    orderBy: orderBy === 'updateDate' ? 'updatedDate' : orderBy,
  };
  const found = listRecords('sc_user_cust', conditions, session, partyOptions('sc_user_cust'));
  return { rows: [{ ...label, details: found.rows }], total: found.total };
};

const saveLabel: Handler<Fields<'id' | 'labelName'>> = ({ id, labelName }, session) => {
  const name = String(labelName ?? '').trim();
  if (!name) refuse('请输入标签名称');
  const longest = labelNameLimit(name);
  if (name.length > longest) refuse(`标签名称不能超过${longest}个字`);
  const isTaken = records('custLabel', { flag: 1 }, session).some(
    (other) => other.id !== Number(id) && plainName(other.labelName) === plainName(name),
  );
  if (isTaken) refuse('标签名称已存在');
  const saved = saveRecord('custLabel', { id, labelName: name }, session);
  return { val: saved.id };
};

const changeCustomers: HandlerOf<'vx-amkt-editLabelCustomers'> = (
  { labelId, addCustIds, rmCustIds },
  session,
) => {
  const { id } = get('custLabel', labelId, session);
  const each = (ids: unknown) =>
    String(ids ?? '')
      .split(',')
      .filter(Boolean);
  for (const custId of each(addCustIds)) changeLabels(custId, { added: id }, session);
  for (const custId of each(rmCustIds)) changeLabels(custId, { removed: id }, session);
  return { val: id };
};

export default {
  'vx-amkt-listCustomerLabel': list('custLabel', {
    where: { flag: 1 },
    search: ['labelName'],
    orderBy: 'id desc',
  }),
  'vx-amkt-saveCustomerLabel': allow(customer.add, once(saveLabel)),
  'vx-amkt-listLabelByCustId': ofCustomer,
  'vx-amkt-saveLabelsOfCustomer': allow(
    customer.add,
    once(({ custId, addLabelIds, rmLabelIds }, session) => {
      changeLabels(custId, { added: addLabelIds, removed: rmLabelIds }, session);
      return { val: Number(custId) };
    }),
  ),
  'vx-amkt-findByLabelId': customersOf,
  'vx-amkt-editLabelCustomers': allow(customer.add, once(changeCustomers)),
} satisfies Handlers;
