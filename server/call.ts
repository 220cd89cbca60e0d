import { DictType } from '../src/db/DictType';
import { syncedTables } from '../src/db/tableTypes';
import { awaitTopUp, WaitsForTopUp } from './bill/onlineMoney';
import { doDailyWork } from './core/background/daily';
import { isOverloaded } from './core/background/isOverloaded';
import { push } from './core/background/push';
import { KINDS } from './core/billKinds';
import type { Fields } from './core/forms/form';
import { fitSizes } from './core/forms/sizes';
import { sealed } from './core/people/gateway';
import { sessionOfPage } from './core/people/pageTokens';
import { currencyOf } from './core/places/currencies';
import { atShop } from './core/places/shopClock';
import { isDbOpen, onWrite, readOnly, transaction } from './core/records/db';
import { timeText } from './core/records/record';
import { askedBeforeStopping } from './core/records/stopping';
import { warnOfLowStock } from './goods/stockWarnings';
import { tellReaders } from './message/newMessages';
import { methods } from './methods';
import './ai/operationMessages';
import './statistics/sellerReport';
import './statistics/shopReport';
import {
  CodedAnswer,
  type Form,
  type Handler,
  Refusal,
  type Reply,
  refuse,
  refuseSession,
  type Session,
} from './core/people/session';
import { findSession, noteUse } from './core/people/sessions';
import { sayingIn, sayWhy } from './core/texts/say';

/** What may be asked without being logged in. */
const OPEN_METHODS = new Set([
  'vx-config-ugr-tenant-device-getServerURLByDevice',
  'vx-config-ugr-tenant-device-getServerURLByFlashToken',
  'vx-config-ugr-unit-findDeviceUnit',
  'vx-mdm-staff-sendCode',
  'vx-mdm-rofa-loginByPassword',
  'vx-mdm-rofa-login',
  'vx-mdm-rofa-loginMockToken',
  'vx-mdm-session-valid',
  'vx-gateway-getTimeStamp',
  'vx-gateway-security-getAuthKey',
  'vx-config-region-export',
]);

/** The app market is asked with an empty session. */
const isOpen = (apiKey: string) => OPEN_METHODS.has(apiKey) || /^vx-(amkt|vas)-/.test(apiKey);

/** Devices keep the price types apart from the rest of the dictionary. */
const PRICE_TYPES = `sc_dict_type_${DictType.priceType}`;

/** They change the stock too, or wait for another till or shop: processing a check, a suspended bill, a transfer. */
const OTHER_MOVES = new Set([
  'checkPlan',
  'stockAdjust',
  'seasonalMove',
  'transfer',
  'chainTransfer',
  'askBill',
  'pend',
]);

const written = new Set<string>();
onWrite((kind, record) => {
  written.add(kind);
  if (kind === 'sc_dict' && record?.typeId === DictType.priceType) written.add(PRICE_TYPES);
});

/** Other devices of the unit hear what changed under them. */
function tellUnit(session: Session) {
  const { unitId } = session;
  const kinds = [...written];
  written.clear();
  // Not before the request is stored.
  queueMicrotask(() => {
    // It may have been the last one before the shop closed.
    if (!isDbOpen()) return;
    for (const kind of kinds) {
      if (kind in syncedTables || kind === PRICE_TYPES) {
        push({ type: 'KZMessageSyncTableData', body: { val: kind } }, { unitId });
      }
      if (kind === 'account') {
        push({ type: 'KZMessageSysParamsUpdate', body: { code: 'accounts' } }, { unitId });
      }
      const movesGoods = kind in KINDS || OTHER_MOVES.has(kind);
      if (movesGoods) push({ type: 'KZMessageQuilloIndexUpdate' }, { unitId });
      if (['checkPlan', 'checkBill'].includes(kind)) {
        push({ type: 'KZMessageCheckPlanUpdate' }, { unitId });
      }
    }
    if (kinds.includes('message')) tellReaders(session);
  });
}

const NOBODY = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false };

function parsed(text: unknown) {
  if (typeof text !== 'string') return text;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** Objects and null travel as JSON text, everything else as plain text. */
const fromWire = (text: unknown) =>
  typeof text === 'string' && /^(\{|\[|null$)/.test(text) ? parsed(text) : text;

/** The fields beside `jsonParam` and those in it as one record; a bare list or id gets a name. */
function merge({ jsonParam, ...fields }: Form): Form {
  const top = Object.fromEntries(
    Object.entries(fields).map(([name, text]) => [name, fromWire(text)]),
  );
  const inner = parsed(jsonParam);
  if (inner === undefined || inner === null || inner === '') return top;
  if (Array.isArray(inner)) return { ...top, list: inner };
  return typeof inner === 'object' ? { ...top, ...inner } : { ...top, id: inner };
}

function answer(apiKey: string, sent: Form, session: Session): Partial<Reply> {
  const { _sec_keyVer, _sec_token, ...form } = sent;
  const handler: Handler | undefined = Object.hasOwn(methods, apiKey) ? methods[apiKey] : undefined;
  if (!handler) {
    console.error(`Unknown method ${apiKey}`);
    refuse(`服务器没有此功能：${apiKey}`, -404);
  }
  if (!session.userId && !isOpen(apiKey)) refuseSession();
  if (handler.isAllowed) fitSizes(form, session);
  const ask = () => askedBeforeStopping(form, session, () => handler(form, session));
  const data = handler.isAllowed ? ask() : readOnly(ask);
  if (handler.isAllowed) warnOfLowStock();
  if (_sec_keyVer) {
    const seal = (late: unknown) => sealed(sent, late ?? {});
    return { data: data instanceof Promise ? data.then(seal) : seal(data) };
  }
  if (session.userId) tellUnit(session);
  return data instanceof CodedAnswer ? { ...data } : { data: data ?? {} };
}

/**
 * Does what a person asks. Everything that it writes is stored together, or nothing when it is
 * refused; requests never interleave.
 */
export const callAs = (session: Session, apiKey: string, form: object): Reply =>
  atShop(session, () => replyTo(session, apiKey, form));

function replyTo(session: Session, apiKey: string, form: object): Reply {
  doDailyWork(session.unitId);
  try {
    return { code: 0, msg: '', ...transaction(() => answer(apiKey, form, session)) };
  } catch (error) {
    if (error instanceof Refusal) {
      return { code: error.code, msg: error.message, data: null, ...error.extra };
    }
    if (error instanceof WaitsForTopUp) {
      return transaction(() => awaitTopUp(error, { apiKey, form }, session));
    }
    console.error(`${apiKey} failed:`, error);
    // A full disk is no more than a failed write to the database.
    const isOfDisk = /disk (is full|I\/O error)/.test(String(error));
    const msg = isOfDisk ? '服务器无法写入磁盘，请检查磁盘空间后再保存' : '服务器出错，请稍后再试';
    return { code: -500, msg, data: null };
  }
}

/** The suppliers' platform is another server to whoever asks it: it knows no method and no session of this one. */
const isPlatform = (url: string) =>
  new URL(url, 'http://localhost').pathname.endsWith('/mp/api.do');

/** Answers one request as it was sent, to this server or to the platform, as the address says. */
export function call({ apiKey, ...sent }: Form, origin = '', url = '/api.do'): Reply {
  // Every till would wait while it is read.
  if (Object.values(sent).some((text) => typeof text === 'string' && isOverloaded(text))) {
    return { code: -1, msg: '提交的内容过多，请分批操作', data: null };
  }
  // Handlers store what they get, and nobody may find a session there.
  const { sessionId, language = 'zh-cn', productCode: _product, ...form } = merge(sent);
  const isOfPlatform = isPlatform(url);
  if (isOfPlatform !== String(apiKey).startsWith('vx-mp-')) {
    return { code: -404, msg: `服务器没有此功能：${apiKey}`, data: null };
  }
  const found = isOfPlatform
    ? sessionOfPage(sessionId, 'platform')
    : findSession(sessionId, origin);
  if (found) noteUse(found);
  const session = found ?? { ...NOBODY, origin };
  const work = () => {
    const reply = callAs(session, String(apiKey), form);
    // Devices go by the shop's clock, from the login on.
    const shop = reply.data?.sessionId ? reply.data : session;
    const shopTime = shop.shopId ? atShop(shop, () => timeText()) : undefined;
    return { ...reply, msg: sayWhy(reply.msg), ...(shopTime && { shopTime }) };
  };
  return sayingIn(language, () => atShop(session, work), currencyOf(session));
}

/**
 * What waits for an outside service is handed back as a promise: it goes on after its transaction, while
 * others are answered, and ends in data or in a refusal.
 */
export async function whole(reply: Reply, { language }: Fields<'language'>): Promise<Reply> {
  try {
    return { ...reply, data: await reply.data };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    const msg = sayingIn(language ?? 'zh-cn', () => sayWhy(error.message));
    return { ...reply, code: error.code, msg, data: null };
  }
}
