interface Bill {
  disablePositiveGoods?: boolean;
}

/** Where goods only go back, nobody has to type the minus. */
export const enteredNum = ({ disablePositiveGoods }: Bill, num: number) =>
  disablePositiveGoods && num > 0 ? -num : num;
