/*
 * Handles a unit's application for payment through the bank: filling in, sending, the later
 * decision and reading it back. A record is written as SENT, apply turns it to CHECKING and
 * submits it, and the callback given to decidesLater ends it as REFUSED or PASSED. An accepted
 * application stays valid while a newer one is being checked and is dropped only when that one
 * passes. Passing also opens the wallets of the shops and the pay channel. Regions and bank
 * branches are looked up here as well.
 */
import { EPayBankType } from '../../../src/core/onlinePay/ePayStates';
import { Features } from '../../../src/core/rights/Features';
import { searchFor } from '../../../src/core/texts/searchable';
import { payeeBanks } from '../../../src/finance/onlinePay/payeeBanks';
import { openPayChannel, tellPayChange } from '../../bill/payChannel';
import { decidesLater, hasPhotoTwice, submitOutside } from '../../core/background/outsideWork';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { needService } from '../../core/outside';
import { allow } from '../../core/people/rights';
import { CodedAnswer, refuse, type Session } from '../../core/people/session';
import { regionsIn } from '../../core/places/regions';
import { once } from '../../core/records/once';
import { get, insert, pageOf, type Rec, records, update } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { openWallets } from '../wallet';

const { scanPay } = Features.shop;

/** Sent in, being looked at, refused, accepted. */
const State = { SENT: 1, CHECKING: 0, REFUSED: -1, PASSED: 5 } as const;

/**
 * These lists steer the check for completeness, what is stored and how the answer is grouped, so a
 * field added to one of them takes part in all three.
 */
const MERCHANT = [
  'mchName',
  'licenceNo',
  'licenceNoValidity',
  'contact',
  'commTel',
  'identityNo',
  'identityNoValidity',
  'provCode',
  'cityCode',
  'areaCode',
  'addr',
] as const;
const SETTLEMENT = ['settleAcct', 'settleAcctName', 'settleBankAllName', 'settleBankCode'] as const;
const PHOTOS = [
  'identityFront',
  'identityBack',
  'licence',
  'taxLicense',
  'shopFront',
  'shopInside',
  'bankCard',
] as const;
/**
 * Licence and tax licence are missing here on purpose of the check below: they may be left out and
 * are then stored as empty text.
 */
const NEEDED_PHOTOS = ['identityFront', 'identityBack', 'shopFront', 'shopInside', 'bankCard'];

type Application = Partial<Rec<'payApplication'>>;

/**
 * Missing values become empty text, so the result has all the names asked for.
 */
const pick = (form: Application, names: readonly (keyof Application)[]) =>
  Object.fromEntries(names.map((name) => [name, String(form[name] ?? '')]));

/**
 * Refuses unless the code is that of the session's unit. Callers use it as a statement and ignore
 * the true it returns.
 */
const ofOwnUnit = (tenantId: unknown, session: Session) =>
  String(tenantId) === String(get('unit', session.unitId, session).uniCode) ||
  refuse('只能办理本单位的在线支付');

/**
 * A region is looked up only among the children of its parent, so a code under the wrong parent
 * gives an empty name.
 */
const nameOf = (parentCode: unknown, code: unknown) =>
  regionsIn(parentCode).find(({ value }) => value === String(code))?.label ?? '';

/** The unit's one application, as it was last sent to the bank. */
const applied = (session: Session) =>
  records('payApplication', { flag: 1 }, session).findLast(({ status }) => status !== State.SENT);

/** A record that the bank hasn't got yet is written over: there is never a second one. */
const createRecord: HandlerOf<'vx-pay-citic-createRecordOnce'> = (form, session) => {
  needService('bank', session);
  ofOwnUnit(form.tenantId, session);
  const needed = [...MERCHANT, ...SETTLEMENT, ...NEEDED_PHOTOS];
  if (needed.some((name) => !form[name])) refuse('申请资料不完整');
  // An empty name means that the district doesn't lie in the chosen city.
  if (!nameOf(form.cityCode, form.areaCode)) refuse('所选地区不存在');
  const fields = {
    ...pick(form, [...MERCHANT, ...SETTLEMENT, ...PHOTOS]),
    isCiticAcct: Boolean(form.isCiticAcct),
    status: State.SENT,
  };
  // Only a record still in SENT is reused. Once it has been applied for, the next form makes a new
  // record, and the one at the bank stays as it was sent.
  const [waiting] = records('payApplication', { status: State.SENT, flag: 1 }, session);
  const { id } = waiting
    ? update('payApplication', waiting.id, fields, session)
    : insert('payApplication', fields, session);
  return { val: id };
};

/**
 * Records are switched off with flag 0, not deleted, and the one with the given id is spared
 * whatever its state.
 */
function dropOthers(id: number, states: number[], session: Session) {
  for (const other of records('payApplication', { flag: 1 }, session)) {
    if (other.id !== id && states.includes(other.status)) {
      update('payApplication', other.id, { flag: 0 }, session);
    }
  }
}

const apply: HandlerOf<'vx-pay-citic-applyPayForSubMch'> = ({ applyRecordId }, session) => {
  // Any state but SENT means that this record was applied for before, so a repeated call gives the
  // same answer without submitting again.
  const { id, status } = get('payApplication', applyRecordId, session);
  // Its answer may have got lost.
  if (status !== State.SENT) return { val: id };
  // Must come before submitting, since the state is what stops a second call.
  update('payApplication', id, { status: State.CHECKING }, session);
  // One that was accepted holds until the next one is.
  dropOthers(id, [State.CHECKING, State.REFUSED], session);
  submitOutside('payApplication', id, session);
  return { val: id };
};

// Runs when the outside work submitted by apply comes to its decision. Both ways tell the rest of
// the program: a refusal through tellPayChange, an acceptance by opening the channel.
decidesLater('payApplication', (record, session) => {
  // Photos that weren't given are dropped first; otherwise two empty ones, such as licence and tax
  // licence, could count as the same photo twice.
  const isRefused = hasPhotoTwice(PHOTOS.flatMap((name) => record[name] || []));
  if (isRefused) {
    const reason = '有两项资料上传了同一张照片，请更正后重新提交';
    update('payApplication', record.id, { status: State.REFUSED, reason }, session);
    tellPayChange(session);
    return;
  }
  // The new record passes before the old one is dropped. A refusal returns earlier, so it leaves a
  // former acceptance in force.
  update('payApplication', record.id, { status: State.PASSED, reason: '' }, session);
  dropOthers(record.id, [State.PASSED], session);
  // Only shops in use get a wallet, and they get it before the channel is opened.
  const shops = records('shop', { flag: 1 }, session).map(({ id }) => id);
  openWallets(shops, session);
  openPayChannel(EPayBankType.CITIC, session);
});

function asBankTellsIt(record: Rec<'payApplication'>) {
  const { id, status, isCiticAcct } = record;
  const reason = say(record.reason ?? '');
  const { provCode, cityCode, areaCode } = record;
  // The flat record is split into the three groups by the same lists that checked it. Names of
  // regions aren't stored but looked up, each under the region above it.
  return {
    id,
    status,
    reason,
    subMerchant: {
      ...pick(record, MERCHANT),
      provName: nameOf('', provCode),
      cityName: nameOf(provCode, cityCode),
      areaName: nameOf(cityCode, areaCode),
    },
    settleAccount: { ...pick(record, SETTLEMENT), isCiticAcct },
    merchantPhoto: pick(record, PHOTOS),
  };
}

const readRecord: HandlerOf<'vx-pay-citic-getApplyRecordbyTenantId'> = ({ tenantId }, session) => {
  ofOwnUnit(tenantId, session);
  const record = applied(session);
  // Having no application yet is answered with a code of its own instead of an empty record.
  return record ? asBankTellsIt(record) : new CodedAnswer(0, '');
};

/** Every bank has a branch in each district. */
const findBanks: HandlerOf<'vx-pay-findBanks', 'pageNo' | 'pageSize'> = (form) => {
  const bank = payeeBanks.findIndex(({ key }) => key === String(form.bank));
  if (bank < 0) refuse('请选择银行');
  // The code is made of 101 plus the bank's place in the list, the district and 001: the third
  // bank in district 330106 has 103330106001. Reordering payeeBanks would therefore change the
  // codes.
  const branches = regionsIn(form.cityCode).map(({ label, value }) => ({
    bankCode: `${101 + bank}${value}001`,
    name: `${payeeBanks[bank].title}${label}支行`,
  }));
  const isFound = searchFor(form.searchToken);
  const found = branches.filter(({ name }) => isFound(name));
  // The total counts all matches, not just the page.
  return { rows: pageOf(found, form), total: found.length };
};

/**
 * Creating is wrapped in once, while apply recognises a repeated call by the state of the record.
 */
export default {
  'vx-pay-citic-getApplyRecordbyTenantId': allow(scanPay, readRecord),
  'vx-pay-citic-createRecordOnce': allow(scanPay, once(createRecord)),
  'vx-pay-citic-applyPayForSubMch': allow(scanPay, apply),
  'vx-pay-findBanks': findBanks,
  'vx-pay-findRegions': ({ parentCode }) => ({ rows: regionsIn(parentCode) }),
} satisfies Handlers;
