/*
 * Answers the requests of the customer operations pages: lists and numbers of crowds, the custom
 * crowds of a shop, and coupons and text messages sent to one. A request is turned into a crowd by
 * findCrowd, by key or by id, and the crowd is then read together with the filter of the form.
 * Rights are checked before the work starts, either by allow around a handler or by need within
 * it. Saving a crowd and giving coupons also run through once, so that a repeated request gets its
 * first answer.
 */
import { Features } from '../../../src/core/rights/Features';
import { nameLimit } from '../../../src/core/texts/nameLimit';
import { saveTable } from '../../core/documents/files';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param, usesScore } from '../../core/params';
import { allow, need } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { smsBalance } from '../../core/people/smsBalance';
import { once } from '../../core/records/once';
import { dateText, get, idsIn, listRecords, saveRecord, update } from '../../core/records/record';
import { askToGiveAgain, issueCoupons, servedToday } from '../../marketing/grantCoupons';
import {
  COUPON_TEMPLATES,
  eachNumberOnce,
  saveSmsConfig,
  sendSms,
  smsConfig,
  smsTemplates,
  templateText,
} from '../crowdMessages';
import {
  type Crowd,
  checkedCriteria,
  convertedOf,
  criteriaFor,
  crowdOptions,
  customersIn,
  findCrowd,
  HAS_NUMBER,
  numberIn,
  sizesOf,
  systemCrowds,
  visibleCrowds,
} from '../crowds';
import type { CustomerQuery } from '../customerConditions';

const { customer, coupons, appMarket } = Features;

/**
 * The columns of the exported file, in this order. rankName and shopName are no fields of the
 * customer; exported fills them in.
 */
const COLUMNS = [
  { field: 'userName', title: '客户' },
  { field: 'mobile', title: '手机号' },
  { field: 'rankName', title: '会员等级' },
  { field: 'balance', title: '余额' },
  { field: 'score', title: '积分' },
  { field: 'shopName', title: '所属门店' },
  { field: 'birthday', title: '生日' },
];

type Listed = ReturnType<typeof listRecords>['rows'];

function exported(rows: Listed, session: Session) {
  if (!rows.length) refuse('没有可导出的客户');
  // Rank and shop are kept as codes, and their captions are put beside them under the names the
  // columns ask for. vxCaption itself is left out of the row.
  const shown = rows.map(({ vxCaption, ...row }) => ({
    ...row,
    rankName: vxCaption.rank,
    shopName: vxCaption.shopId,
  }));
  const columns = COLUMNS.filter(({ field }) => field !== 'score' || usesScore(session));
  return { val: saveTable({ title: '客户运营', columns, rows: shown }, session) };
}

/** A list can be sent as a file. */
type CrowdForm = CustomerQuery & Fields<'expKind'> & Paged;

/**
 * Serves both the page and the file. Without expKind it returns one page with its sums, otherwise
 * the address of a file with the whole list.
 */
function listOf(crowd: Crowd, { expKind, ...form }: CrowdForm, session: Session) {
  // The flag stands after the form, so a request can't ask for customers who are switched off.
  const filter = { ...form, flag: 1 };
  const isExport = Boolean(expKind);
  // Page size 0 asks for all rows, and the page number goes back to 1, since an export from page 2
  // would otherwise miss the start.
  const asked = isExport ? { ...filter, pageNo: 1, pageSize: 0 } : filter;
  const { rows, total } = listRecords('sc_user_cust', asked, session, crowdOptions(crowd));
  if (isExport) return exported(rows, session);
  // Worked out only for the page; an export has returned by now and is spared both queries.
  const sum = {
    recentConvertNum: convertedOf(crowd, filter, session),
    hasMobileNum: customersIn(crowd, filter, session, [HAS_NUMBER]).length,
  };
  return { rows, total, sum, rule: crowd.rules };
}

/** Export writes a file, so who may do it is said here as for a change. */
const crowdList = (key: string) =>
  allow(customer.operations, (form: CrowdForm, session) =>
    listOf(findCrowd(key, 0, session), form, session),
  );

const numbers = (_form: unknown, session: Session) => {
  need(customer.operations, session);
  // Counted without a filter, so a number equals the total of its list as long as nothing is
  // searched for.
  return Object.fromEntries(
    systemCrowds.map((key) => [key, numberIn(findCrowd(key, 0, session), session)]),
  );
};

const customCrowds: HandlerOf<'vx-mdm-fetchCustomerOperationsRuleList'> = (form, session) => {
  need(customer.operations, session);
  // Crowds this user may not see are left out by the query itself, not afterwards, so that pages
  // and total fit what is shown.
  const found = listRecords('customerCrowd', { ...form, flag: 1 }, session, {
    conditions: () => visibleCrowds(session),
  });
  // Counts all crowds of the page in one call. The sizes are matched to the rows by position
  // below, so neither list may be sorted or filtered in between.
  const sizes = sizesOf(
    found.rows.map(({ criteria }) => criteria),
    session,
  );
  const rows = found.rows.map(({ id, name, criteria }, index) => ({
    id,
    name,
    criteriaNum: criteria.length,
    custNum: sizes[index],
  }));
  return { ...found, rows };
};

/** In a crowd's name. */
const MOST_CHARACTERS = 10;

const saveCrowd: Handler<Fields<'id' | 'name' | 'criteria'>> = (
  { id, name, criteria },
  session,
) => {
  const text = String(name ?? '').trim();
  if (!text) refuse('请输入客群名称');
  // The limit depends on the script of the name: ten for Chinese, more for names in Latin letters,
  // which need more of them to say the same.
  const longest = nameLimit(text, MOST_CHARACTERS);
  if (text.length > longest) refuse(`客群名称不能超过${longest}个字`);
  // Called for its refusal: a crowd deleted meanwhile must not be saved again. An empty id or 0
  // skips this and makes a new one.
  if (Number(id)) findCrowd('', id, session);
  const crowd = { id, name: text, criteria: checkedCriteria(criteria ?? [], session) };
  return { val: saveRecord('customerCrowd', crowd, session).id };
};

/** Everybody in the crowd gets the coupons, and a message where one was chosen. */
const sendCoupons: HandlerOf<'vx-mdm-sendCouponsFromCustOperation'> = (form, session) => {
  // What is left after taking out the fields of the order is the filter of the list, so the
  // coupons go to the customers who were on the screen. A new field of the form that is no filter
  // has to be taken out here as well.
  const { rows, customerTypeCode, ruleId, templateId, planDate, ...more } = form;
  const { consent: _consent, hashKey: _key, ...filter } = more;
  const chosen = (rows ?? []) as Fields<'couponId' | 'num'>[];
  if (!chosen.length) refuse('请选择优惠券');
  for (const { num } of chosen) {
    // Text such as '2' passes, while 1.5, 0 and 100 are refused.
    if (!(Number.isInteger(Number(num)) && num > 0 && num <= 99)) refuse('优惠券数量应为1至99');
  }
  const crowd = findCrowd(String(customerTypeCode ?? ''), ruleId, session);
  const isForAll = param('unit', session.unitId, 'rofa_coupon_owner_mode') === '1';
  // Unless the unit lets all customers own coupons, those without a card are left out, and the
  // refusal below says so.
  const custIds = customersIn(crowd, { ...filter, ...(!isForAll && { haveCard: 1 }) }, session);
  if (!custIds.length) refuse(isForAll ? '该客群没有客户' : '该客群没有持有会员卡的客户');
  const given = chosen.map(({ couponId, num }) => ({ couponId, num, custIds }));
  // Has to come before the issue: it asks for consent where customers already had these coupons,
  // and afterwards that would be all of them.
  askToGiveAgain(given, form, session);
  issueCoupons(given, session);
  // Coupons for a birthday reach only those who told theirs.
  const receivers = servedToday(
    chosen.map(({ couponId }) => couponId),
    custIds,
    session,
  );
  if (templateId) {
    need(appMarket.sms, session);
    // Compared as text, which works because the year comes first and month and day have two
    // digits. Today is still allowed. Like the other refusals from here on, this one comes after
    // the issue and relies on the request being undone as a whole.
    if (planDate && String(planDate) < dateText()) refuse('短信的发送日期已过，请重新选择');
    const content = templateText(templateId, session);
    // Two customers with one number get one message, yet both count in the answer: 2 is returned
    // and 1 is paid.
    const reached = eachNumberOnce(receivers, session);
    sendSms({ custIds: reached, content, planDate }, '优惠券通知', session);
  }
  return { val: receivers.length };
};

const lists = 'vx-rofa-customerOperations-';

export default {
  [`${lists}birthday-custList`]: crowdList('birthday'),
  ...Object.fromEntries(
    ['couponExpiring', 'potential', 'newTrade', 'active', 'inactive', 'churn'].map((key) => [
      `${lists}${key}CustList`,
      crowdList(key),
    ]),
  ),
  [`${lists}listCustByRule`]: allow(customer.operations, ({ id, ...form }, session) =>
    listOf(findCrowd('', id, session), form, session),
  ),

  'vx-mdm-fetchCustomerOperationsForNums': numbers,
  'vx-mdm-fetchCustomerOperationsRuleList': customCrowds,
  'vx-mdm-getCustomerOperationsRule': ({ id }, session) => {
    need(customer.operations, session);
    // Without an id the page is opening a new crowd and needs just the criteria to choose from.
    if (!Number(id)) return { name: '', criteria: criteriaFor([], session) };
    // The result isn't used; the call refuses a crowd that is deleted.
    findCrowd('', id, session);
    const { name, criteria, ver } = get('customerCrowd', id, session);
    return { id, ver, name, criteria: criteriaFor(criteria, session) };
  },
  'vx-mdm-saveCustomerOperationsRule': allow(customer.operations, once(saveCrowd)),
  'vx-mdm-deleteCustomerOperationsRuleItem': allow(customer.operations, (form, session) => {
    // The record is kept and marked -1, which takes it out of the list, where flag 1 is asked for.
    for (const id of idsIn(form)) update('customerCrowd', id, { flag: -1 }, session);
    return { val: 1 };
  }),
  'vx-mdm-sendCouponsFromCustOperation': allow(
    [customer.operations, coupons.grant],
    once(sendCoupons),
  ),
  'vx-mdm-sendCouponsToSome': allow([customer.operations, coupons.grant], once(sendCoupons)),

  'vx-mdm-checkSmsSetting': (_form, session) => {
    const { sign } = smsConfig(session);
    return sign ? { smsSign: sign } : {};
  },
  'vx-mdm-getSmsTenantTemplateList': ({ catId = COUPON_TEMPLATES }, session) => ({
    rows: smsTemplates(session, catId).map(({ id, content }) => ({ id, content })),
  }),
  'vx-mdm-getSmsBalance': (_form, session) => ({ availableBal: smsBalance(session) }),
  'vx-amkt-ifOpenBirthMsg': (_form, session) => ({
    val: Boolean(smsConfig(session).greetsBirthdays),
  }),
  'vx-mdm-getCouponsRemindSetting': (_form, session) => ({
    flag: smsConfig(session).remindsOfCoupons ? 1 : 0,
  }),
  'vx-mdm-saveCouponsRemindSetting': allow(appMarket.sms, ({ flag }, session) => {
    const isOn = Number(flag) === 1;
    // A signature is needed just to turn the reminders on; turning them off works without one.
    if (isOn && !smsConfig(session).sign) refuse('请先设置短信签名');
    saveSmsConfig({ remindsOfCoupons: isOn }, session);
    return { val: 1 };
  }),
} satisfies Handlers;
