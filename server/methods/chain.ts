/*
 * Serves transfers between the shops of a chain, and requisitions. A transfer is valid while
 * `flag` is 1, and its `inOutFlag` goes from 1 to 2 when the receiving shop confirms it and back
 * when that shop revokes this. The sending shop can cancel it only while it is under way.
 * `moveChainOn` takes all three steps: it checks state and shop, changes the record and posts the
 * flows that follow from the new state.
 */
import { Features } from '../../src/core/Features';
import { guardStock } from '../bill';
import { checkShops, notBeforeAllowed, ofSeenShops, ownShopIfNeeded } from '../billList';
import { caption, withCaptions } from '../captions';
import { type Flow, post, stockFlows } from '../ledger';
import { once } from '../once';
import { get, listRecords, type Rec, settingOf, update } from '../record';
import { allow } from '../rights';
import { type Form, type Handler, refuse, type Session } from '../session';
import { openFields } from '../transferPrices';

const INCOMING = 2;

/**
 * The goods lines are left out here; `loadChainTransfer` adds them itself.
 */
const chainHead = ({ billDetails: _lines, ...head }: Rec, session: Session) => ({
  ...head,
  outShopName: caption('outShopId', head.outShopId, session),
  inShopName: caption('inShopId', head.inShopId, session),
  ownerName: caption('ownerId', head.ownerId, session),
});

/** Transfers in a chain, as the sending or the receiving shop sees them. */
const listChainTransfers: Handler = (given, session) => {
  const { shopId, inOutType, ...asked } = ofSeenShops(given, session);
  const bizDateGte = notBeforeAllowed(asked.bizDateGte, session);
  // The asked shop is matched against one side only: `inOutType` 2 looks for it in `inShopId`,
  // anything else in `outShopId`.
  const isIncoming = Number(inOutType) === INCOMING;
  const found = listRecords(
    'chainTransfer',
    { ...asked, bizDateGte, [isIncoming ? 'inShopId' : 'outShopId']: shopId },
    session,
    {
      orderBy: 'bizDate desc,billNo desc',
      sum: ['totalNum', 'totalMoney'],
      search: ['billNo', 'outShopId', 'inShopId', 'ownerId'],
      // `shopId` is set to the side that was asked about, so incoming transfers carry the
      // receiving shop.
      each: (transfer) => ({
        ...openFields(chainHead(transfer, session), session),
        shopId: isIncoming ? transfer.inShopId : transfer.outShopId,
      }),
    },
  );
  // The totals include `totalMoney`, so they have to pass through `openFields` just like the rows.
  return { ...found, sum: openFields(found.sum, session) };
};

const loadChainTransfer: Handler = ({ id }, session) => {
  const transfer = get('chainTransfer', id, session);
  checkShops([transfer.outShopId, transfer.inShopId], session);
  const [shown] = withCaptions([chainHead(transfer, session) as Rec], session);
  const lines = (transfer.billDetails ?? []) as Form[];
  return {
    ...openFields(shown, session),
    billDetails: lines.map((line) => openFields(line, session)),
  };
};

const UNDER_WAY = 1;
const RECEIVED = 2;

/** What a transfer did to the stock of both shops by now. */
function chainFlows({ flag, inOutFlag, outShopId, inShopId, billDetails = [] }: Rec): Flow[] {
  // Returns the whole effect of the present state, not the difference from the last one. With 5
  // pieces under way that is -5 in the sending shop; once received, also +5 in the receiving one;
  // after a cancel, nothing.
  if (flag !== 1) return [];
  return [
    ...stockFlows(billDetails, outShopId, -1),
    ...(inOutFlag === RECEIVED ? stockFlows(billDetails, inShopId, 1) : []),
  ];
}

/** One step in the life of a transfer, taken by the shop whose turn it is. */
const moveChainOn = (from: number, fields: Form, side: 'outShopId' | 'inShopId'): Handler =>
  once(({ id }, session) => {
    const transfer = get('chainTransfer', id, session);
    // Stops a step that was already taken or overtaken: confirming a transfer twice fails because
    // `inOutFlag` is 2 by then, not 1.
    if (transfer.flag !== 1 || transfer.inOutFlag !== from) refuse('单据状态已改变，请刷新后再试');
    // Being allowed to see the shop isn't enough; the session must be in it.
    if (transfer[side] !== session.shopId) refuse('请切换到对应门店后再操作');
    const { inShopId, billDetails = [] } = transfer;
    // The receiving shop is the one guarded, since a revoke takes the goods out of its stock
    // again.
    return guardStock(inShopId, billDetails, session, () => {
      const changed = update('chainTransfer', id, fields, session);
      // The flows must come from `changed`; those of `transfer` would still describe the state
      // before this step.
      post(changed.id, changed.bizDate, chainFlows(changed));
      return { val: changed.id };
    });
  });

/** Requisitions that a shop raised, or that others addressed to it. */
const listRequisitions: Handler = (given, session) => {
  const { shopId, type, askFlags, ...asked } = ownShopIfNeeded(given, session);
  const isAddressed = Number(type) === INCOMING;
  const form: Form = { ...asked, askFlag: askFlags };
  // For `type` 2 the shop is the one asked for goods, otherwise the one that asks. The form's
  // `askFlags` goes into the filter as `askFlag`.
  form[isAddressed ? 'targetShopId' : 'shopId'] = shopId;
  return listRecords('requisition', form, session, {
    orderBy: 'proDate desc,billNo desc',
    ofShop: true,
    sum: ['totalAskNum', 'actualTotalMoveNum'],
    search: ['billNo', 'shopId', 'targetShopId', 'ownerId'],
  });
};

const NOT_SENT = 1;

/**
 * Only the shop that raised a requisition can cancel it, and only while `askFlag` is still 1. The
 * record stays and gets `flag` 0, so a second cancel is refused.
 */
const cancelRequisition: Handler = ({ id }, session) => {
  const requisition = get('requisition', id, session);
  if (requisition.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (requisition.flag !== 1 || requisition.askFlag !== NOT_SENT) {
    refuse('单据状态已改变，请刷新后再试');
  }
  return { val: update('requisition', id, { flag: 0 }, session).id };
};

export default {
  // What a headquarters agrees with the shop; without one there is nothing to settle or to distribute.
  'vx-rofa-chain-settle-mode': (_form, session) => ({
    val: settingOf('chainSettlement', session).mode ?? null,
  }),
  'vx-rofa-chain-distSett-joinedDist': (_form, session) => ({
    val: Boolean(settingOf('distribution', session).isJoined),
  }),

  'vx-inv-chain-move-bill-list': listChainTransfers,
  'vx-inv-chain-move-bill-detail': loadChainTransfer,
  'vx-inv-chain-move-bill-confirm': allow(
    Features.transferIn.in,
    moveChainOn(UNDER_WAY, { inOutFlag: RECEIVED }, 'inShopId'),
  ),
  'vx-inv-chain-move-bill-revoke': allow(
    Features.transferIn.rollback,
    moveChainOn(RECEIVED, { inOutFlag: UNDER_WAY }, 'inShopId'),
  ),
  'vx-inv-chain-move-bill-cancel': allow(
    Features.transferOut.cancle,
    moveChainOn(UNDER_WAY, { flag: -1 }, 'outShopId'),
  ),
  'vx-inv-chain-move-ask-bill-list': listRequisitions,
  'vx-inv-chain-move-ask-cancel': allow(Features.apply.add, once(cancelRequisition)),
} satisfies Record<string, Handler>;
