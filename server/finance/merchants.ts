/*
 * Settles merchant applications and finds the one a session should go on with. The deferred
 * decision on a merchant record either refuses it with a reason or passes it; passing also stores
 * the shops it serves, then opens their wallets and the pay channel. A refused record keeps its
 * Failed state, which is how openApplication later finds it and puts it before other open ones.
 */
import { EPayBankType } from '../../src/core/onlinePay/ePayStates';
import { FlagCode } from '../../src/finance/onlinePay/FlagCode';
import { openPayChannel, tellPayChange } from '../bill/payChannel';
import { type Merchant, merchantsOf, servingMerchant } from '../bill/payee';
import { decidesLater, hasPhotoTwice } from '../core/background/outsideWork';
import type { Session } from '../core/people/session';
import { get, update } from '../core/records/record';
import { openWallets } from './wallet';

export const merchantOf = (id: unknown, session: Session) =>
  get('merchant', id, session) as Merchant;

/** The application that is being written or looked at; a refused one comes first. */
export function openApplication(session: Session) {
  const open = merchantsOf(session).filter(({ state }) =>
    [0, FlagCode.Auditing, FlagCode.Failed].includes(state),
  );
  // Gives undefined when no application is open.
  return open.find(({ state }) => state === FlagCode.Failed) ?? open[0];
}

const PHOTOS = [
  'ownerIdCardFront',
  'ownerIdCardBack',
  'shopAppearDoc',
  'shopInsideDoc',
  'bankDocId',
];

decidesLater('merchant', (record, session) => {
  const { id, shopIds, subMchData } = record as Merchant;
  if (hasPhotoTwice(PHOTOS.map((name) => subMchData[name]))) {
    const reason = '有两项资料上传了同一张照片，请更正后重新提交';
    update('merchant', id, { state: FlagCode.Failed, reason }, session);
    tellPayChange(session);
    return;
  }
  // The first merchant collects for the shop that asked, unless another one does already.
  const isFree = !servingMerchant(session.shopId, session);
  // The Set keeps the asking shop from being listed twice: [11] asked by shop 11 stays [11], while
  // [12] becomes [12, 11].
  const served = isFree ? [...new Set([...shopIds, session.shopId])] : shopIds;
  update('merchant', id, { state: FlagCode.Passed, reason: '', shopIds: served }, session);
  openWallets(served, session);
  openPayChannel(EPayBankType.CMBC, session);
});
