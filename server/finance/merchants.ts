import { EPayBankType } from '../../src/core/onlinePay';
import { FlagCode } from '../../src/finance/onlinePay/FlagCode';
import { openPayChannel, tellPayChange } from '../bill/payChannel';
import { decidesLater, hasPhotoTwice } from '../core/outsideWork';
import { get, type Rec, records, update } from '../core/record';
import type { Session } from '../core/session';

/** A merchant of the payment service: the owner, who may be paid, and the shops that collect for it. */
export interface Merchant extends Rec<'merchant'> {
  /** A value of `FlagCode`; 0 until it was handed in. */
  state: number;
  stepCapability: number;
  subMchData: Record<string, string>;
  shopIds: number[];
  /** Why it was refused or stopped. */
  reason?: string;
}

export const merchantsOf = (session: Session) =>
  records('merchant', { flag: 1 }, session) as Merchant[];

export const merchantOf = (id: unknown, session: Session) =>
  get('merchant', id, session) as Merchant;

/** The merchant that collects for a shop. */
export const servingMerchant = (shopId: number, session: Session) =>
  merchantsOf(session).find(
    ({ state, shopIds }) => state !== FlagCode.Invalid && shopIds.includes(shopId),
  );

/** The application that is being written or looked at; a refused one comes first. */
export function openApplication(session: Session) {
  const open = merchantsOf(session).filter(({ state }) =>
    [0, FlagCode.Auditing, FlagCode.Failed].includes(state),
  );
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
  const served = isFree ? [...new Set([...shopIds, session.shopId])] : shopIds;
  update('merchant', id, { state: FlagCode.Passed, reason: '', shopIds: served }, session);
  openPayChannel(EPayBankType.CMBC, session);
});
