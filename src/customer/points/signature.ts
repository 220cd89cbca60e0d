/** The earning rule while it is edited; each kind keeps what was typed for it. */
export interface EarnDraft {
  type: number;
  moneyByPay: string;
  scoreByPay: string;
  moneyByRecharge: string;
  scoreByRecharge: string;
  /** Month and day on which all points are cleared. */
  scoreClearDays: number[];
}

const toNumber = (value: unknown) =>
  typeof value === 'string' && value.trim() && Number.isFinite(Number(value))
    ? Number(value)
    : value;

/** Drafts that mean the same have the same one: "10" is 10, while an empty field isn't 0. */
export function signature({ scoreClearDays, ...fields }: EarnDraft) {
  const values = Object.entries(fields).map(([name, value]) => [name, toNumber(value)]);
  return JSON.stringify([values, scoreClearDays.map(Number)]);
}
