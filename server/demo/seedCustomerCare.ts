/*
 * Gives the customers that are already there labels, measurements, relatives, follow-ups,
 * addresses and an expiring coupon, and sets up crowds and text messages. Labels are inserted
 * first, because `describe` picks from them by position and stores their ids on each customer.
 * After that, customers are chosen by their place in the list: the first gets a family and
 * contacts, the first two get addresses, and a few further down get the coupon. At least one
 * customer must exist, or the step for the family throws.
 */
import { annotate, dateText, insert, type Rec, records } from '../core/records/record';
import { saveSmsConfig } from '../customer/crowdMessages';
import { CUSTOMER_VIEW } from '../customer/customerView';
import { issueCoupons } from '../marketing/grantCoupons';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * Used doubled, as the place where the holders of the expiring coupon begin.
 */
const FIRST_OF_MANY = 20;
const LABELS = [
  '老顾客',
  '爱亚麻',
  '常买大衣',
  '喜欢素色',
  '预算充足',
  '送礼为主',
  '只看新品',
  '爱打折',
  '身材高挑',
  '小个子',
  '宝妈',
  '上班族',
  '教师',
  '常出差',
  '喜欢连衣裙',
  '喜欢阔腿裤',
  '怕羊毛',
  '周末到店',
  '带朋友来',
  '线上咨询',
  '需要改裤长',
  '喜欢茶歇',
  '停车不便',
  '微信好友',
  '喜欢蓝色',
];
const MANY_CUSTOMERS = 45;

const PROPERTIES = [
  { name: 'prop1', caption: '风格偏好', unit: '' },
  { name: 'prop2', caption: '肩宽', unit: 'cm' },
];
const SHOWN = ['bodyHeight', 'bodyWeight', 'bodyBust', 'bodyWaistline', 'bodyHips', 'footSizeId'];

/**
 * Spreads labels and measurements by position alone, so each run gives a customer the same ones.
 * Customer 4 gets label 0 as one of the first 45, and labels 7 and 18 because 4 + 7 and 4 + 18 are
 * multiples of 11.
 */
function describe(customer: Rec<'sc_user_cust'>, index: number, labels: Rec<'custLabel'>[]) {
  const isWoman = index % 4 !== 3;
  // Label 0 is kept out here, since `first` may add it and it would then be listed twice.
  const own = labels.filter((_label, order) => order > 0 && (index + order) % 11 === 0);
  const first = index < MANY_CUSTOMERS ? [labels[0]] : [];
  // The second customer carries every label, which shows how the longest list looks.
  const chosen = index === 1 ? labels : [...first, ...own];
  // A gender that is already known is kept. Only positions divisible by three get measurements;
  // for the others `false` is spread, which adds nothing.
  return {
    gender: customer.gender ?? (isWoman ? 2 : 1),
    labelIds: chosen.map(({ id }) => id).join(),
    ...(index % 3 === 0 && {
      bodyHeight: isWoman ? 160 + (index % 9) : 172 + (index % 11),
      bodyWeight: isWoman ? 48 + (index % 10) : 66 + (index % 12),
      footSizeId: 37,
      extProps: [
        { propName: 'prop1', propVal: ['简约', '通勤', '文艺'][index % 3] },
        { propName: 'prop2', propVal: String(37 + (index % 5)) },
      ],
    }),
  };
}

function makeFamily(custId: number, { session }: Unit) {
  const child = { relation: '女儿', gender: 2, birthLunarFlag: 0, birthday: '2016-06-01' };
  insert('familyMember', { custId, name: '朵朵', ...child, bodyHeight: 138 }, session);
  // With the lunar flag set, `birthMd` holds the day in the lunar calendar, the fifteenth of the
  // eighth month, and `birthday` the same day in the solar one.
  const mother = { relation: '母亲', gender: 2, birthLunarFlag: 1, birthMd: '1958-8-15' };
  insert('familyMember', { custId, name: '周玉兰', ...mother, birthday: '1958-09-27' }, session);
}

function makeFollowUps(custId: number, { session }: Unit) {
  // The older contact stands first. Each pass overwrites the customer's `followUpDate`, so the
  // last entry must be the latest for the customer to end with the contact of three days ago.
  const contacts = [
    { type: 1, staffId: 102, content: '询问大衣穿着感受，袖长合适。', days: 20 },
    { type: 2, staffId: 103, content: '发了本周新款图片，想周末来试。', days: 3 },
  ];
  for (const { days, ...contact } of contacts) {
    const createdDate = `${dateText(new Date(Date.now() - days * DAY_MS))} 15:20:00`;
    insert('followUp', { custId, ...contact, docIds: '', createdDate }, session);
    annotate('sc_user_cust', custId, { followUpDate: createdDate }, session);
  }
}

function makeAddresses({ id: custId, userName, mobile }: Rec<'sc_user_cust'>, { session }: Unit) {
  const city = { province: '浙江省', city: '杭州市' };
  const receiver = { custId, contactName: userName, contactPhone: mobile, ...city };
  const home = { district: '西湖区', detailAddress: '文三路 90 号 3 幢 502 室', isDefault: 1 };
  const work = { district: '滨江区', detailAddress: '江南大道 588 号前台代收', isDefault: 0 };
  // Both addresses share the receiver, and only `home` is marked as the default.
  for (const address of [home, work]) {
    insert('receiverAddress', { ...receiver, ...address }, session);
  }
}

/** Some coupons that end this week. */
function makeExpiringCoupons(customers: Rec<'sc_user_cust'>[], { session }: Unit) {
  const ends = new Date(Date.now() + 5 * DAY_MS);
  const life = { effectPeriodType: 0, effectiveDate: dateText(), expiresDate: dateText(ends) };
  const kind = { bizType: 0, sendType: 1, spuRange: 1, shopIds: [-1] };
  const terms = { ...kind, execDto: { execType: 5, execNum: 30 } };
  const coupon = { title: '周末满减券', groupValueLimit: 299, ...terms, ...life };
  const { id: couponId } = insert('coupon', coupon, session);
  // The coupon kind exists by now even if the list of customers was too short to give it any
  // holder.
  if (!customers.length) return;
  issueCoupons([{ couponId, custIds: customers.map(({ id }) => id) }], session);
}

const CROWDS = [
  { name: '高消费老客', criteria: [{ code: 'totalMoney', var: { min: 2000, max: '' } }] },
  {
    name: '常来的年轻人',
    criteria: [
      { code: 'saleNum', var: { min: 2, max: '' } },
      { code: 'age', var: { min: 20, max: 35 } },
    ],
  },
];

/** What a shop knows of its customers beside their names, and how it cares for them. */
export function seedCustomerCare(unit: Unit) {
  const { session } = unit;
  // `tds` names the fields to show, joined by commas. `prop2` is offered in the options but isn't
  // among them.
  const value = { tds: [...SHOWN, 'prop1'].join(), options: PROPERTIES };
  insert('setting', { code: CUSTOMER_VIEW, value }, session);
  // The ids keep the order of `LABELS`; reordering that list changes who gets which label.
  const labels = LABELS.map((labelName) => insert('custLabel', { labelName }, session));
  const customers = records('sc_user_cust', {}, session);
  for (const [index, customer] of customers.entries()) {
    annotate('sc_user_cust', customer.id, describe(customer, index, labels), session);
  }
  makeFamily(customers[0].id, unit);
  makeFollowUps(customers[0].id, unit);
  for (const customer of customers.slice(0, 2)) makeAddresses(customer, unit);
  // Positions 40 to 45, six customers at most. A shorter list gives fewer or none, which
  // `makeExpiringCoupons` allows for.
  makeExpiringCoupons(customers.slice(FIRST_OF_MANY * 2, FIRST_OF_MANY * 2 + 6), unit);
  for (const crowd of CROWDS) insert('customerCrowd', crowd, session);
  saveSmsConfig({ sign: '木子服饰' }, session);
  const content = '亲爱的会员，您的专属优惠券已到账，欢迎到店使用，期待您的光临！';
  insert('smsTemplate', { catId: 110, content }, session);
}
