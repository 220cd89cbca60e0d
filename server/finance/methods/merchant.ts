/*
 * Takes a merchant's application for online payment from the first draft to its submission, and
 * decides which shops use which merchant. An application is saved in three steps, each of which
 * sets a bit; when all bits are there, a code sent to the owner's phone lets it be committed,
 * which sets it to Auditing and hands it to the outside work. Once a merchant is in state Passed,
 * shops can be assigned to it, and a shop belongs to one merchant at a time. The rest supplies
 * addresses and parameters for web pages and reads details from pictures of cards.
 */
import { EPayApplyStatus } from '../../../src/core/onlinePay/ePayStates';
import { Features } from '../../../src/core/rights/Features';
import { FlagCode } from '../../../src/finance/onlinePay/FlagCode';
import { tellPayChange } from '../../bill/payChannel';
import { type Merchant, merchantsOf } from '../../bill/payee';
import { submitOutside } from '../../core/background/outsideWork';
import type { Forms } from '../../core/forms/forms';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { needService } from '../../core/outside';
import { pageToken } from '../../core/people/pageTokens';
import { allow, everybody, may } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { checkCode, sendCode } from '../../core/people/smsCodes';
import { find, insert, records, update } from '../../core/records/record';
import { say, speaksChinese } from '../../core/texts/say';
import { merchantOf, openApplication } from '../merchants';
import { readCard } from '../sampleCards';

const { scanPay } = Features.shop;
const BIZ_LINE = 'rofa';

/** The three steps of an application, by their bits, and what each has to say. */
const STEPS: Record<number, (keyof Forms['vx-mdm-merchant-save'])[]> = {
  1: ['ownerName', 'ownerIdCard', 'ownerIdCardValid', 'ownerIdCardFront', 'ownerIdCardBack'],
  2: [
    'shopAppearDoc',
    'shopInsideDoc',
    'subMchAddress',
    'ownerPhone',
    'provCode',
    'cityCode',
    'areaCode',
    'addrDetail',
  ],
  4: ['bankDocId', 'bankAccountNo', 'bankName'],
};
/**
 * All three bits together: 1 + 2 + 4. A further step needs the next bit and a new sum here.
 */
const ALL_STEPS = 7;

/**
 * State 0 is a draft that was never submitted. A state without an entry gives an undefined flag.
 */
const APPLY_STATUS: Record<number, number> = {
  0: EPayApplyStatus.WRITING,
  [FlagCode.Auditing]: EPayApplyStatus.APPLYING,
  [FlagCode.Failed]: EPayApplyStatus.FAIL,
};

/** Who may not open online payment hears how far it is, but nothing of the owner's documents. */
const getMerchant: HandlerOf<'vx-mdm-merchant-get'> = ({ id }, session) => {
  // Without an id the question is about the open application, and having none is a normal answer,
  // not an error.
  const merchant = Number(id) ? merchantOf(id, session) : openApplication(session);
  if (!merchant) return {};
  const flag = APPLY_STATUS[merchant.state];
  // The handler is registered without a right of its own, so this line is what keeps the owner's
  // data from users who lack scanPay.
  if (!may(scanPay, session)) return { flag };
  const { state, stepCapability, subMchData, reason } = merchant;
  return { id: merchant.id, flag, state, stepCapability, subMchData, reason };
};

/**
 * A failed application isn't among these, so it can be corrected and committed again.
 */
const isBeingChecked = ({ state }: Merchant) =>
  state === FlagCode.Auditing || state === FlagCode.Passed;

/** What is written without an id belongs to the application that is open: there is never a second one. */
const saveMerchant: HandlerOf<'vx-mdm-merchant-save'> = (form, session) => {
  needService('bank', session);
  const known = Number(form.id) ? merchantOf(form.id, session) : openApplication(session);
  if (known && isBeingChecked(known)) refuse('资料已提交，不能修改');
  // The first field of a step tells which step is being saved; it's enough that the field is
  // present, even if empty. One call saves one step: should a form hold the first fields of
  // several, the lowest bit wins.
  const [bit, names] =
    Object.entries(STEPS).find(([, [first]]) => first in form) ?? refuse('没有可保存的资料');
  // Only the fields of the step found are taken over, trimmed and as text; others in the form are
  // ignored.
  const step = Object.fromEntries(names.map((name) => [name, String(form[name] ?? '').trim()]));
  // A step is saved whole or not at all, so a set bit means that all its fields were filled.
  if (names.some((name) => !step[name])) refuse('请填写完整资料');
  // Bits are joined with OR, so saving a step twice does no harm: 1 and then 4 gives 5, and
  // another 4 leaves it at 5. The data of the other steps is kept by the spread.
  const fields = {
    stepCapability: (known?.stepCapability ?? 0) | Number(bit),
    subMchData: { ...known?.subMchData, ...step },
  };
  // An update leaves the state alone: a failed application stays failed until it is committed
  // again.
  const saved = known
    ? update('merchant', known.id, fields, session)
    : insert('merchant', { state: 0, shopIds: [], ...fields }, session);
  return { val: saved.id };
};

const sendVerifyCode: HandlerOf<'vx-mdm-merchant-sendVerifyCode'> = ({ id }, session) => {
  const { ownerPhone } = merchantOf(id, session).subMchData;
  sendCode(ownerPhone, 'merchant');
  // Shows enough to recognise the phone: 13800000000 becomes 138****0000. A number that doesn't
  // begin with seven digits is returned unchanged.
  return { bossPhone: ownerPhone.replace(/^(\d{3})\d{4}/, '$1****') };
};

const commitMerchant: HandlerOf<'vx-mdm-merchant-commit'> = ({ id, verifyCode }, session) => {
  const merchant = merchantOf(id, session);
  // The answer to the first time may have got lost.
  if (isBeingChecked(merchant)) return { val: merchant.id };
  if (merchant.stepCapability !== ALL_STEPS) refuse('请先完成全部资料');
  // Phone and purpose must be the same as in sendVerifyCode, or no code would match.
  checkCode(merchant.subMchData.ownerPhone, verifyCode, 'merchant');
  // The state is set before the work is handed on, so a repeated commit ends at the check above
  // and submits nothing twice. The reason of an earlier refusal is cleared with it.
  update('merchant', merchant.id, { state: FlagCode.Auditing, reason: '' }, session);
  submitOutside('merchant', merchant.id, session);
  return { val: merchant.id };
};

/**
 * Falls back from the merchant's name to the owner's and then to the id, so there is some text to
 * show.
 */
const nameOf = ({ subMchData, id }: Merchant) =>
  subMchData.mchName || subMchData.ownerName || `${id}`;

/**
 * Drafts are left out, as they have state 0 until the first commit.
 */
const listMerchants = (_form: unknown, session: Session) => ({
  rows: merchantsOf(session)
    .filter(({ state }) => state !== 0)
    .map((merchant) => ({
      id: merchant.id,
      merchantId: String(merchant.id),
      name: nameOf(merchant),
      state: merchant.state,
      reason: merchant.reason ?? '',
      shopNames: merchant.shopIds.map((id) => find('shop', id, session)?.name ?? ''),
    })),
});

/**
 * Gives the other merchant itself, not a yes or no, because shopsOf puts its name into the note.
 * An invalid merchant no longer holds its shops.
 */
const isServedElsewhere = (shopId: number, merchant: Merchant, session: Session) =>
  merchantsOf(session).find(
    ({ id, state, shopIds }) =>
      id !== merchant.id && state !== FlagCode.Invalid && shopIds.includes(shopId),
  );

const shopsOf: HandlerOf<'vx-config-getMerchantShopList'> = ({ subMerchantId }, session) => {
  const merchant = merchantOf(subMerchantId, session);
  return {
    rows: records('shop', { flag: 1 }, session).map(({ id, name }) => {
      // The use flag is 2 for a shop that another merchant has, 1 for one of this merchant and 0
      // for a free one.
      const other = isServedElsewhere(id, merchant, session);
      if (other) return { id, name, useFlag: 2, note: say(`已使用商户 ${nameOf(other)}`) };
      return { id, name, useFlag: merchant.shopIds.includes(id) ? 1 : 0, note: '' };
    }),
  };
};

const saveShops: HandlerOf<'vx-config-saveMerchantUseShop'> = (
  { subMerchantId, shopIds },
  session,
) => {
  const merchant = merchantOf(subMerchantId, session);
  if (merchant.state !== FlagCode.Passed) refuse('商户未通过审核，不能设置门店');
  // A missing list counts as empty and takes all shops from the merchant. The ids become numbers
  // because they are compared strictly with stored ones.
  const chosen = ((shopIds ?? []) as unknown[]).map(Number);
  // Every shop is checked before anything is written, so one bad id leaves the old assignment as
  // it was.
  for (const id of chosen) {
    if (!find('shop', id, session)) refuse('门店不存在');
    if (isServedElsewhere(id, merchant, session)) refuse('门店已使用其他商户');
  }
  // The list replaces the former one; shops that aren't in it are released.
  update('merchant', merchant.id, { shopIds: chosen }, session);
  tellPayChange(session);
  return { val: chosen.length };
};

/** What the service's own pages are opened with. */
function pageParams(merchant: Merchant | undefined, session: Session) {
  // For a new application merchantId is absent altogether, not empty.
  return {
    ...(merchant && { merchantId: String(merchant.id) }),
    mockToken: pageToken(session),
    bizId: String(session.unitId),
    callbackUrl: `${session.origin}/web/`,
    bizLine: BIZ_LINE,
  };
}

const isGiven = (merchant: Merchant) => merchant.state !== 0;

export default {
  'vx-mdm-merchant-get': getMerchant,
  'vx-mdm-merchant-save': allow(scanPay, saveMerchant),
  'vx-mdm-merchant-sendVerifyCode': allow(scanPay, sendVerifyCode),
  'vx-mdm-merchant-commit': allow(scanPay, commitMerchant),
  'vx-mdm-merchant-getPayAgreementUrl': (_form, { origin }) => ({
    val: `${origin}/web/payAgreement`,
  }),
  'vx-mdm-merchant-genH5Params': allow(scanPay, ({ subMerchantId, newFlag }, session) => {
    // A new application names no merchant, even if the form does. Otherwise an id in the form
    // decides, and without one the first merchant that is past the draft.
    const isNew = Number(newFlag) === 1;
    const chosen = Number(subMerchantId)
      ? merchantOf(subMerchantId, session)
      : merchantsOf(session).find(isGiven);
    return pageParams(isNew ? undefined : chosen, session);
  }),
  'vx-mdm-merchant-getWalletParams': allow(everybody, (_form, session) => ({
    ...pageParams(merchantsOf(session).find(isGiven), session),
    storeId: session.shopId,
  })),
  'vx-mdm-merchant-getMerchantH5Url': (_form, { origin }) => ({ val: `${origin}/web/merchant` }),
  'vx-mdm-merchant-list': allow(scanPay, listMerchants),
  'vx-config-getMerchantShopList': allow(scanPay, shopsOf),
  'vx-config-saveMerchantUseShop': allow(scanPay, saveShops),

  'vx-mdm-idCardDetect': ({ frontUrl, backUrl }) => {
    // The front has name and number, the back has the validity, so both pictures are read. The
    // name follows the language of the user.
    const { name, latinName, id } = readCard(frontUrl);
    const { validDate } = readCard(backUrl);
    return { name: speaksChinese() ? name : latinName, id, validDate };
  },
  'vx-mdm-bankCardDetect': ({ bankUrl }) => {
    const { cardNo, cardBank } = readCard(bankUrl);
    return { cardNo, cardBank };
  },
} satisfies Handlers;
