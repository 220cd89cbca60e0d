/** An amount as the pages say it. */
export const yuan = (amount: number) =>
  `¥${amount.toLocaleString('en-US', { minimumFractionDigits: 2 })}`;
