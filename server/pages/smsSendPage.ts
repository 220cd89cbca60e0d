/*
 * Sends one text to a crowd of customers in three steps: writing, a preview with its price, and
 * sending. The form's fields tell the steps apart: a hashKey comes from a confirmed preview,
 * content alone asks for a preview, and neither shows the empty form. receiversOf gathers the
 * customers beforehand and its result is handed in. The price is worked out at the preview and
 * again at sending, where a higher one is refused.
 */
import { randomUUID } from 'node:crypto';
import { Features } from '../../src/core/rights/Features';
import { smsCount } from '../../src/customer/operations/smsCount';
import { escaped, typed } from '../core/documents/html';
import { may, need } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { smsBalance } from '../core/people/smsBalance';
import { once, wasSent } from '../core/records/once';
import { listRecords } from '../core/records/record';
import { sayDay } from '../core/texts/say';
import { eachNumberInTurn, saveSmsConfig, sendSms, smsConfig } from '../customer/crowdMessages';
import {
  type Crowd,
  customersIn,
  findCrowd,
  systemCrowds,
  visibleCrowds,
} from '../customer/crowds';
import type { PageForm } from './PageForm';
import { BACK, form, type SmsPage, signField } from './smsForm';

const TITLE = '<h3>群发短信</h3>';
const balance = (session: Session) => `<p>剩余${smsBalance(session)}条</p>`;

const CROWD_NAMES: Record<string, string> = {
  birthday: '生日客户',
  couponExpiring: '优惠券到期客户',
  potential: '潜力客户',
  newTrade: '新成交客户',
  active: '活跃客户',
  inactive: '不活跃客户',
  churn: '流失客户',
};

/**
 * Without rules or conditions the crowd narrows nothing down.
 */
const EVERYBODY: Crowd = { rules: [], conditions: () => [] };

/** Everybody, or a crowd by its kind or the number of the shop's own. */
function crowdOf(crowd: string | undefined, session: Session) {
  // The empty value is the first choice of the form and needs no right to crowds; any other value
  // does, and the right is asked before the crowd is looked up.
  if (!crowd) return EVERYBODY;
  need(Features.customer.operations, session);
  return findCrowd(crowd, crowd, session);
}

/** Whom a message goes to. */
export async function receiversOf({ crowd, content, hashKey }: PageForm, session: Session) {
  // What has gone out already is only told once more.
  if (!content || wasSent({ hashKey }, session)) return [];
  return eachNumberInTurn(customersIn(crowdOf(crowd, session), {}, session), session);
}

function crowdChoices(session: Session) {
  const option = (value: unknown, name: string) => `<option value="${value}">${name}</option>`;
  // Mirrors crowdOf: without the right, only the choice that it would accept is offered.
  if (!may(Features.customer.operations, session)) return option('', '全部客户');
  const own = listRecords('customerCrowd', { flag: 1, pageSize: 0 }, session, {
    conditions: () => visibleCrowds(session),
  }).rows.map(({ id, name }) => option(id, typed(name)));
  const known = systemCrowds.map((key) => option(key, CROWD_NAMES[key]));
  return [option('', '全部客户'), ...known, ...own].join('');
}

const LATEST = 5;

/**
 * The slice takes hour and minute out of the date: "2030-01-02 14:30:00" gives "14:30".
 */
const latestMessages = (session: Session) =>
  listRecords('smsSent', { shopId: session.shopId, pageSize: LATEST }, session, { ofShop: true })
    .rows.map(
      ({ createdDate, num, content }) =>
        `<p>${sayDay(createdDate)} ${createdDate.slice(11, 16)}</p><p>${num}条</p><p>${typed(content)}</p>`,
    )
    .join('<hr>');

/**
 * The signature is counted along with the text, so changing it can change the price. If a text
 * counts as 2 messages, 300 receivers cost 600.
 */
const costOf = (receivers: number[], content: string, session: Session) =>
  receivers.length * smsCount(content, smsConfig(session).sign);

/**
 * The receivers are bound from outside because gathering them is asynchronous, while this step
 * runs without waiting.
 */
const sendTo = (custIds: number[]) =>
  once(({ crowd, content, num }, session) => {
    // Reading them took its time: by now the crowd, or the right to it, can be gone.
    crowdOf(crowd, session);
    // Only a higher price stops the sending: with 600 seen, 620 is refused, while 580 goes out
    // without asking again.
    const cost = costOf(custIds, content, session);
    // Somebody else may have changed the crowd, or the signature, since the price was seen.
    if (cost > Number(num)) refuse(`现在需要${cost}条短信，请返回重新确认`);
    sendSms({ custIds, content }, '群发短信', session);
    return { val: custIds.length };
  });

/** Writes to many customers: what it costs is seen before anything goes out. */
export const smsSendPage: SmsPage = (session, sent, receivers = []) => {
  const { crowd = '', hashKey, num: seenNum } = sent ?? {};
  // Forms send two letters for the end of a line, and both would be paid.
  const content = String(sent?.content ?? '')
    .trim()
    .replaceAll('\r\n', '\n');
  // This has to be tested before content, since a confirmed preview carries both and would
  // otherwise be previewed again.
  if (sent && hashKey) {
    const message = { crowd, content, num: seenNum, hashKey };
    // The number told comes from this answer and not from the receivers, whose list is empty when
    // the message had already gone out.
    const { val } = sendTo(receivers)(message, session) as { val: number };
    return `${TITLE}<p>已发送给${val}位客户</p>${balance(session)}`;
  }
  if (content) {
    // Saved first, because the price and the preview below read the signature from the stored
    // settings.
    if (sent?.sign) saveSmsConfig({ sign: String(sent.sign).trim() }, session);
    if (!receivers.length) return `${TITLE}<p>没有可以收到短信的客户</p>${BACK}`;
    const { sign: signature = '' } = smsConfig(session);
    const num = costOf(receivers, content, session);
    // The hidden fields carry the crowd, the text and the price seen on to the sending step. Each
    // preview gets its own random key, so pressing twice on one preview repeats the same message,
    // while a new preview makes a new one.
    return `${TITLE}<p>${typed(`【${signature}】${content}`)}</p>
<p>发给${receivers.length}位客户，共${num}条短信</p>${balance(session)}${form(
      `<input type="hidden" name="crowd" value="${escaped(crowd)}">
<input type="hidden" name="content" value="${escaped(content)}">
<input type="hidden" name="num" value="${num}">
<input type="hidden" name="hashKey" value="${randomUUID()}">`,
      '发送',
    )}`;
  }
  const signature = smsConfig(session).sign ? '' : `<p>短信签名 ${signField()}</p>`;
  const latest = latestMessages(session);
  return `${TITLE}${balance(session)}${form(
    `<p><select name="crowd">${crowdChoices(session)}</select></p>${signature}
<p>短信内容</p><textarea name="content" required maxlength="300" rows="4" cols="28"></textarea>`,
    '下一步',
  )}${latest && `<h4>最近发送</h4>${latest}`}`;
};
