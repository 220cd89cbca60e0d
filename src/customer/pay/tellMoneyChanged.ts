import { DeviceEventEmitter } from 'react-native';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { PartyChangeEvents } from '../PartyChangeEvents';

/** Lists of one party's payments load again on it. */
export const BILL_COMMIT_SUCCESS = 'BILL_COMMIT_SUCCESS';

const kinds = {
  recharge: { event: PartyChangeEvents.rechargeBillDidChanged, party: 'customer' },
  receipt: { event: PartyChangeEvents.receiveBillDidChanged, party: 'customer' },
  pay: { event: PartyChangeEvents.supplierPayBillDidChanged, party: 'supplier' },
  time_card: { event: undefined, party: 'customer' },
  OPEN_SVIP: { event: undefined, party: 'customer' },
} as const;

export type MoneyKind = keyof typeof kinds;

/** Pages of customers live on them. */
const EVENTS_OF: Partial<Record<MoneyKind, string[]>> = {
  time_card: [EventTypes.TIMES_CARD_OPEN, EventTypes.COUPONS_TIMECARDS_REFRESH],
  OPEN_SVIP: [EventTypes.SYNC_SVIP_RANK_LIST, EventTypes.COUPONS_TIMECARDS_REFRESH],
};

/** Money went between the shop and somebody: whatever shows it takes that in. */
export function tellMoneyChanged(kind: MoneyKind, compId?: number) {
  const { event, party } = kinds[kind];
  EventBus.emit(EventTypes.SYNC_RCBILL);
  if (event) DeviceEventEmitter.emit(event);
  DeviceEventEmitter.emit(BILL_COMMIT_SUCCESS);
  for (const name of EVENTS_OF[kind] ?? []) EventBus.emit(name);
  if (compId) stores.partyLists?.renewParty(compId, party);
}
