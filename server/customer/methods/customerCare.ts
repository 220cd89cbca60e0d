import { hasProvinces } from '../../../src/core/parameters/hasProvinces';
import { Features } from '../../../src/core/rights/Features';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, need } from '../../core/people/rights';
import { isNumberHidden, seenNumber } from '../../core/people/seenNumber';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { currencyOf } from '../../core/places/currencies';
import { withCaptions } from '../../core/records/captions';
import { once, wasMadeBy } from '../../core/records/once';
import { onlyFields } from '../../core/records/onlyFields';
import {
  annotate,
  get,
  type ListOptions,
  list,
  type Rec,
  records,
  saveRecord,
  update,
} from '../../core/records/record';
import type { FieldOf } from '../../core/records/recordFields';
import { say } from '../../core/texts/say';
import {
  type Change,
  changedFields,
  changesOfRelative,
  type NotedFields,
  named,
  noteCustomerEvent,
} from '../customerChanges';
import { checkNumber, getParty } from '../parties';

const { customer } = Features;

type Beside = 'familyMember' | 'followUp' | 'receiverAddress';

/** What is kept beside a customer's own record. */
interface Kind {
  kind: Beside;
  /** What a form says of one. */
  fields: string;
  /** How the change log calls it, and what it names of one. */
  caption: string;
  name(record: Rec<Beside>): string;
  /** What changed of one besides. */
  details(old: Rec, now: Rec, session: Session): Change[];
  /** What must be there. */
  required: [field: FieldOf<Beside>, refusal: string][];
  /** Something else that follows from a change. */
  changed?(record: Rec, session: Session): void;
}

const GENDERS: Record<number, string> = { 1: '男', 2: '女' };
export const FOLLOW_UP_WAYS = ['电话', '微信', '短信', '上门拜访', '其他'];

const member: Kind = {
  kind: 'familyMember',
  fields:
    'name relation avatar gender birthday birthMd birthLunarFlag bodyHeight bodyWeight bodyBust bodyWaistline bodyHips footSizeId extProps rem',
  caption: '家庭成员',
  required: [['name', '请输入名称']],
  name: ({ name, relation }) => [relation, name].filter(Boolean).join(' '),
  details: (old, now, session) =>
    changesOfRelative(old, now, session).map((change) => ({
      ...change,
      // A customer has several of them.
      caption: `${now.name} ${change.caption}`,
    })),
};

/** The customer's list tells who wasn't called for long. */
function noteLastFollowUp({ custId }: Rec<'followUp'>, session: Session) {
  const [last] = records('followUp', { custId, flag: 1 }, session).reverse();
  annotate('sc_user_cust', custId, { followUpDate: last?.createdDate ?? null }, session);
}

const FOLLOW_UP_FIELDS: NotedFields = {
  staffId: ['回访人', named('staffId')],
  docIds: [
    '附件',
    (given) =>
      `${
        String(given ?? '')
          .split(',')
          .filter(Boolean).length
      }张图片`,
  ],
};

const followUp: Kind = {
  kind: 'followUp',
  fields: 'type staffId content docIds',
  caption: '回访',
  required: [
    ['type', '请选择回访方式'],
    ['staffId', '请选择回访人'],
  ],
  name: ({ type, content }) =>
    [FOLLOW_UP_WAYS[Number(type) - 1], content].filter(Boolean).join(' '),
  details: (old, now, session) => changedFields(FOLLOW_UP_FIELDS, old, now, session),
  changed: noteLastFollowUp,
};

/** The last address that was marked is the default one. */
function keepOneDefault({ id, custId, isDefault }: Rec<'receiverAddress'>, session: Session) {
  if (!isDefault) return;
  for (const other of records('receiverAddress', { custId, isDefault: 1 }, session)) {
    if (other.id !== id) update('receiverAddress', other.id, { isDefault: 0 }, session);
  }
}

const ADDRESS_FIELDS: NotedFields = {
  contactPhone: ['联系电话'],
  isDefault: ['默认地址', (given) => (Number(given) ? '是' : '否')],
};

const address: Kind = {
  kind: 'receiverAddress',
  fields: 'contactName contactPhone province city district detailAddress isDefault',
  caption: '收货地址',
  required: [
    ['contactName', '请输入联系人'],
    ['contactPhone', '请输入联系电话'],
    ['province', '请选择省市区'],
    ['detailAddress', '请输入详细地址'],
  ],
  name: ({ contactName, province, city, district, detailAddress }) =>
    [contactName, [province, city, district, detailAddress].filter(Boolean).join('')].join(' '),
  details: (old, now, session) => changedFields(ADDRESS_FIELDS, old, now, session),
  changed: keepOneDefault,
};

function noteChange(of: Kind, old: Rec | undefined, now: Rec, session: Session) {
  const shown = (record?: Rec) => (record?.flag === 1 ? of.name(record) : '');
  const whole = { field: of.kind, caption: of.caption, old: shown(old), new: shown(now) };
  const isEdited = old?.flag === 1 && now.flag === 1;
  const changes = [
    ...(whole.old === whole.new ? [] : [whole]),
    ...(isEdited ? of.details(old, now, session) : []),
  ];
  noteCustomerEvent(now.custId, `修改${of.caption}`, changes, session);
}

type Sent = Partial<Rec<Beside>>;

const save = (of: Kind): Handler<Sent> =>
  once((given: Sent, session) => {
    const { contactPhone, ...rest } = given;
    const form: Sent = isNumberHidden(contactPhone) ? rest : given;
    const old = Number(form.id) > 0 ? get(of.kind, form.id, session) : undefined;
    // Somebody else has deleted it: what was typed would go nowhere.
    if (old && old.flag !== 1) refuse('数据不存在或已被删除');
    const { id: custId } = getParty('sc_user_cust', old?.custId ?? form.custId, session);
    if (old && !wasMadeBy(form, old.id, session)) {
      checkNumber(old.contactPhone, form.contactPhone, session);
    }
    const complete: Sent = { ...old, ...form };
    for (const [field, message] of of.required) {
      const isAsked = field !== 'province' || hasProvinces(currencyOf(session)?.abbr);
      if (isAsked && !String(complete[field] ?? '').trim()) refuse(message);
    }
    const fields = { ...onlyFields(form, of.fields), id: old?.id, custId, flag: 1 };
    const saved = saveRecord(of.kind, fields, session);
    of.changed?.(saved, session);
    noteChange(of, old, saved, session);
    return { val: saved.id, id: saved.id };
  });

const remove =
  (of: Kind): Handler<Fields<'id'>> =>
  ({ id }, session) => {
    const old = get(of.kind, id, session);
    getParty('sc_user_cust', old.custId, session);
    const gone = update(of.kind, old.id, { flag: -1 }, session);
    of.changed?.(gone, session);
    noteChange(of, old, gone, session);
    return { val: old.id };
  };

const ofCustomer =
  (of: Kind, each?: ListOptions['each'], orderBy = 'id desc'): Handler<Fields<'custId'> & Paged> =>
  (form, session) => {
    need(customer.query, session);
    const { id: custId } = getParty('sc_user_cust', form.custId, session);
    return list(of.kind, { optional: ['custId'], orderBy, each })(
      { flag: 1, ...form, custId },
      session,
    );
  };

const withGender = (record: Rec<'familyMember'>) => ({
  ...record,
  vxCaption: { gender: say(GENDERS[Number(record.gender)] ?? '') },
});

const withSeenNumber = (record: Rec<'receiverAddress'>, session: Session) => ({
  ...record,
  contactPhone: seenNumber(record.contactPhone, session),
});

const addresses = ofCustomer(address, withSeenNumber, 'isDefault desc,id desc');

export default {
  'vx-mdm-getFamilyList': ofCustomer(member, withGender),
  'vx-mdm-getFamilyDetail': (form, session) => {
    need(customer.query, session);
    const [found] = withCaptions([get(member.kind, form.id, session)], session);
    getParty('sc_user_cust', found.custId, session);
    const { gender } = withGender(found).vxCaption;
    return { ...found, vxCaption: { ...found.vxCaption, gender } };
  },
  'vx-mdm-saveFamilyInfo': allow(customer.add, save(member)),
  'vx-mdm-deleteFamilyInfo': allow(customer.add, remove(member)),

  'vx-mdm-getLatestFollowUp': (form, session) => {
    need(customer.query, session);
    const { followUpDate } = getParty('sc_user_cust', form.custId, session);
    return { val: followUpDate ?? '' };
  },
  'vx-mdm-listFollowUp': ofCustomer(followUp),
  'vx-mdm-saveFollowUp': allow(customer.query, save(followUp)),
  'vx-mdm-deleteFollowUp': allow(customer.add, remove(followUp)),

  'vx-mdm-receiver-addr-list': ({ compId, ...form }: Fields<'compId' | 'custId'>, session) =>
    addresses({ ...form, custId: compId ?? form.custId }, session),
  'vx-mdm-receiver-addr-save': allow(customer.add, save(address)),
  'vx-mdm-receiver-addr-delete': allow(customer.add, remove(address)),
} satisfies Handlers;
