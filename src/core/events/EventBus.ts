/** What events say besides their name; areas add their own. */
export interface EventNews {
  SYNC_SALE: { id: number } | undefined;
  SYNC_SALE_BY_REFUND: { id: number } | undefined;
  SYNC_RECHARGE_BILL: { billId?: number } | undefined;
  /** Whose page has saved him. */
  SYNC_CUSTOMER: { from: 'edit' } | undefined;
  SYNC_FAMILY_MEMBER: { id?: number };
  SYNC_GOODS: { spuIds: number[] };
  AI_STORAGE_SUCCESS: { id?: number };
  /** The plan that the count belongs to. */
  APPLY_COUNT: { planId: number };
  BILL_AGAIN: boolean | undefined;
  SAVE_UNCLEAR: boolean;
  CLOUD_DEVICE_NET_CONFIG_SUCCESS: { deviceId: string; model?: string };
  refund_recharge: RefundTopUp[];
  /** Whether online collection is open now, and wasn't before. */
  ePayment_status: [isNew: boolean];
}

/** A refund that goes on since the shop has paid in what its balance lacked. */
export interface RefundTopUp {
  op?: string;
  billId?: number | string;
  billType?: number;
}

type NewsOf<Name extends string> = Name extends keyof EventNews ? EventNews[Name] : undefined;

type Listener<Name extends string> = (news: NewsOf<Name>) => void;

const listeners = new Map<string, Listener<never>[]>();

/** Listens to one event or several, until the function that it gives is called. */
function on<Name extends string>(names: Name | readonly Name[], listener: Listener<Name>) {
  const all = [names].flat() as Name[];
  for (const name of all) listeners.set(name, [...(listeners.get(name) ?? []), listener]);
  return () => {
    for (const name of all) off(name, listener);
  };
}

function off<Name extends string>(name: Name, listener: Listener<Name>) {
  const left = [...(listeners.get(name) ?? [])];
  const index = left.indexOf(listener);
  if (index >= 0) left.splice(index, 1);
  listeners.set(name, left);
}

/** Tells stores and screens that don't know each other what has changed. */
export const EventBus = {
  on,
  off,
  addListener: on,
  removeListener: off,
  emit<Name extends string>(
    name: Name,
    ...[news]: undefined extends NewsOf<Name> ? [NewsOf<Name>?] : [NewsOf<Name>]
  ) {
    for (const listener of listeners.get(name) ?? []) listener(news as never);
  },
};
