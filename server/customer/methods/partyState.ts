import { Features } from '../../../src/core/rights/Features';
import { endLinkTo } from '../../chain/stoppedBuyers';
import { finishTask, type JobType } from '../../core/background/tasks';
import type { Fields, NamedRecords } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import type { PartyKind } from '../../core/people/knownTo';
import { allow, need, type Right } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import { find, flag, idsIn } from '../../core/records/record';
import { beforeStop } from '../../core/records/stopping';
import { CARRIER } from '../../settings/methods/carriers';
import { warnOfOpenMoney } from '../openMoney';
import { partyIds } from '../parties';
import {
  changeParty,
  changeState,
  checkDiscount,
  checkPriceType,
  refuseGovernedDiscount,
} from './partySave';

const { customer, provider } = Features;

beforeStop('sc_user_cust', warnOfOpenMoney);
beforeStop('sc_org_supp', warnOfOpenMoney);

function setFlag(kind: PartyKind, ids: number[], state: 0 | 1, session: Session) {
  for (const id of ids) {
    const party = changeState(kind, id, state, session);
    if (kind === 'sc_user_cust' && !party.flag) endLinkTo(party, session);
  }
  return { val: ids.length };
}

const enable =
  (kind: PartyKind, state: 0 | 1): Handler<NamedRecords> =>
  (form, session) =>
    setFlag(kind, idsIn(form), state, session);

const areCarriers = (form: NamedRecords, session: Session) =>
  idsIn(form).some((id) => find(CARRIER, id, session));

/** Suppliers and carriers are organisations alike. */
const enableOrganisation =
  (state: 0 | 1): Handler<NamedRecords> =>
  (form, session) =>
    (areCarriers(form, session) ? flag(CARRIER, state) : enable('sc_org_supp', state))(
      form,
      session,
    );

const organisationRight: Right = (form, session) =>
  areCarriers(form, session) ? Features.funcSetting.setting : provider.update;

type Chosen = Fields<'ids' | 'queryParam'>;

/** Those that were ticked, or else everybody whom the list shows. */
const chosenCustomers = ({ ids, queryParam }: Chosen, session: Session) =>
  ids ? idsIn({ ids }) : partyIds('sc_user_cust', queryParam ?? refuse('请选择客户'), session);

const enableMany =
  (state: 0 | 1, jobType: JobType): Handler<Chosen> =>
  (form, session) => {
    const done = setFlag('sc_user_cust', chosenCustomers(form, session), state, session);
    finishTask(jobType, session);
    return done;
  };

const BATCH_FIELDS = ['rank', 'discount', 'priceType', 'staffIds'] as const;

/** Gives many customers the same properties; what isn't named stays as each has it. */
const changeMany: Handler<Chosen & Fields<'props'>> = (form, session) => {
  const given = BATCH_FIELDS.filter((field) => form.props?.[field] !== undefined);
  if (!given.length) refuse('请选择要修改的资料');
  if (given.includes('rank')) need(customer.editCustomerRank, session);
  const fields = Object.fromEntries(given.map((field) => [field, form.props[field]]));
  if (given.includes('discount')) {
    checkDiscount(Number(fields.discount), session);
    refuseGovernedDiscount(session);
  }
  checkPriceType(fields.priceType, session);
  const ids = chosenCustomers(form, session);
  for (const id of ids) changeParty('sc_user_cust', id, fields, session);
  finishTask('batchUpdateCustProp', session);
  return { val: ids.length };
};

export default {
  'vx-mdm-user-cust-enable': allow(customer.add, enable('sc_user_cust', 1)),
  'vx-mdm-user-cust-disable': allow(customer.add, enable('sc_user_cust', 0)),
  'vx-mdm-user-cust-enableBatch': allow(customer.add, once(enableMany(1, 'batchEnableCust'))),
  'vx-mdm-batchUpdateCustProp': allow(customer.add, once(changeMany)),
  'vx-mdm-user-cust-disableBatch': allow(customer.add, once(enableMany(0, 'batchDisableCust'))),
  'vx-mdm-org-enable': allow(organisationRight, enableOrganisation(1)),
  'vx-mdm-org-disable': allow(organisationRight, enableOrganisation(0)),
} satisfies Handlers;
