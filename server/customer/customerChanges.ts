import type { Fields } from '../core/forms/form';
import type { Form, Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { insert, type Rec } from '../core/records/record';
import { customerProperties } from './customerView';

export interface Change {
  /** The changed field: what somebody may not see, its changes don't tell him either. */
  field: string;
  caption: string;
  old: string;
  new: string;
}

type Shown = (given: unknown, session: Session) => string;

/** What is noted of a record, how it is called and how a value reads. */
export type NotedFields = Record<string, [caption: string, shown?: Shown]>;

const oneOf = (texts: Record<number, string>) => (given: unknown) => texts[Number(given)] ?? '';
export const named =
  (field: string): Shown =>
  (given, session) =>
    caption(field, given, session);
const yesOrNo = oneOf({ 0: '否', 1: '是' });
const text = (given: unknown) => String(given ?? '');

const BIRTH: NotedFields = {
  gender: ['性别', oneOf({ 1: '男', 2: '女' })],
  birthday: ['生日', (given) => text(given).slice(0, 10)],
  birthMd: ['农历生日'],
};

const SIZES: NotedFields = {
  bodyHeight: ['身高'],
  bodyWeight: ['体重'],
  bodyBust: ['胸围'],
  bodyWaistline: ['腰围'],
  bodyHips: ['臀围'],
  footSizeId: ['鞋码'],
};

const FIELDS: NotedFields = {
  userName: ['名称'],
  mobile: ['手机号'],
  ...BIRTH,
  vipFlag: ['是否会员', yesOrNo],
  cardNo: ['会员卡号'],
  memberCode: ['会员卡号'],
  rank: ['会员等级', named('rank')],
  discount: [
    '折扣',
    (given) => (Number(given) ? `${Math.round(Number(given) * 10_000) / 100}%` : ''),
  ],
  priceType: ['价格类型', named('priceType')],
  staffId: ['所属店员', named('ownerId')],
  staffIds: ['所属店员', named('ownerIds')],
  referrerId: ['推荐人', named('custId')],
  address: ['地址'],
  rem: ['备注'],
  flag: ['状态', oneOf({ 0: '停用', 1: '启用' })],
  ...SIZES,
};

/** What the shop notes of somebody besides: a property and its value. */
export type KnownProperty = Fields<'propName' | 'propVal'>;

/** The properties that the second one names over those of the first. */
export function mergedProps(known: KnownProperty[] = [], given: KnownProperty[] = []) {
  const values = new Map([...known, ...given].map(({ propName, propVal }) => [propName, propVal]));
  return [...values].map(([propName, propVal]) => ({ propName, propVal }));
}

const propertiesOf = (customer?: Rec<'sc_user_cust' | 'familyMember'>) =>
  new Map<string, unknown>(
    (Array.isArray(customer?.extProps) ? customer.extProps : []).map((one: KnownProperty) => [
      one.propName,
      one.propVal,
    ]),
  );

const differs = (change: Change) => change.old !== change.new;

export const changedFields = (
  noted: NotedFields,
  old: Form | undefined,
  now: Form,
  session: Session,
): Change[] =>
  Object.entries(noted)
    .map(([field, [title, shown = text]]) => ({
      field,
      caption: title,
      old: old ? shown(old[field], session) : '',
      new: shown(now[field], session),
    }))
    .filter(differs);

/** What the shop notes of its customers and their families besides. */
function changedProperties(
  old: Rec<'sc_user_cust' | 'familyMember'> | undefined,
  now: Rec<'sc_user_cust' | 'familyMember'>,
  session: Session,
): Change[] {
  const [before, after] = [propertiesOf(old), propertiesOf(now)];
  return customerProperties(session)
    .map(({ name, caption: title }) => ({
      field: name,
      caption: title,
      old: text(before.get(name)),
      new: text(after.get(name)),
    }))
    .filter(differs);
}

/** What changed of somebody from a customer's family, besides his name. */
export const changesOfRelative = (
  old: Rec<'familyMember'>,
  now: Rec<'familyMember'>,
  session: Session,
) => [
  ...changedFields({ ...BIRTH, ...SIZES }, old, now, session),
  ...changedProperties(old, now, session),
];

/** Notes something that was done to a customer, such as another label. */
export const noteCustomerEvent = (
  custId: number,
  bizType: string,
  changes: Change[],
  session: Session,
) => changes.length && insert('custChange', { custId, bizType, changes }, session);

/** Notes who changed what of a customer, by his record before and after; a new one has no former record. */
export function noteCustomerChange(
  old: Rec<'sc_user_cust'> | undefined,
  now: Rec<'sc_user_cust'>,
  session: Session,
) {
  const changes = [
    ...changedFields(FIELDS, old, now, session),
    ...changedProperties(old, now, session),
  ];
  noteCustomerEvent(now.id, old ? '修改客户' : '新增客户', changes, session);
}
