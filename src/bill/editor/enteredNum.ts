interface Bill {
  enableNegativeGoods?: boolean;
  disablePositiveGoods?: boolean;
}

/** Where goods only go back, people count them as they lie there: what they enter is above 0, and below it on the bill. */
export const enteredNum = ({ disablePositiveGoods }: Bill, num: number) =>
  disablePositiveGoods ? 0 - Math.max(num, 0) : num;

/** The pieces on the bill as they were entered. */
export const shownNum = <Num extends number | undefined>(
  { disablePositiveGoods }: Bill,
  num: Num,
) => (disablePositiveGoods && num ? -num : num) as Num;

/** Whether a minus turns pieces that are taken into some that go back. */
export const takesMinus = ({ enableNegativeGoods, disablePositiveGoods }: Bill) =>
  Boolean(enableNegativeGoods && !disablePositiveGoods);
