interface PayWay {
  typeId?: unknown;
  tallyType?: unknown;
  payFlag?: unknown;
}

/** The `tallyType` of money that a phone pays. */
export const ONLINE = 2;

/** The `payFlag` of online money that nobody waits for any more, though it may still come. */
export const FAILED = -1;
/** That of online money that went back. */
export const REFUNDED = 2;

export const isOnline = ({ tallyType }: PayWay) => Number(tallyType) === ONLINE;

export const isPaidOnline = (way: PayWay) => isOnline(way) && Number(way.payFlag) === 1;

/** Not paid yet, or not at the first try. */
export const isWaiting = (way: PayWay) =>
  isOnline(way) && [0, FAILED].includes(Number(way.payFlag));

export const isGivenBack = (way: PayWay) => isOnline(way) && Number(way.payFlag) === REFUNDED;

/** What no phone has paid, in whichever state: other servers know more of them. */
export const isUnpaidOnline = (way: PayWay) =>
  isOnline(way) && !isPaidOnline(way) && !isGivenBack(way);

/** The one that says how a bill's online payment stands: what went back, only where nothing else is left. */
export function onlineWayOf<Way extends PayWay>(payways: readonly Way[] = []) {
  const online = payways.filter(isOnline);
  const way = online.findLast((one) => !isGivenBack(one)) ?? online.at(-1);
  // A phone that has paid a part was scanned, also while the rest is still to come.
  const paid = online.findLast(isPaidOnline);
  return way && paid ? { ...way, typeId: paid.typeId } : way;
}
