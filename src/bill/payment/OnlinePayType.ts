/** From which wallet an online payment came. */
export const OnlinePayType = {
  Alipay: 'alipay',
  Wechat: 'wechat',
  Undefine: 'undefine',
  /** The customer's code was never scanned. */
  UnCodeScan: 'unCodeScan',
} as const;

export type OnlinePayType = (typeof OnlinePayType)[keyof typeof OnlinePayType];

const BY_PAY_TYPE: Record<string, OnlinePayType> = {
  2: OnlinePayType.Alipay,
  256: OnlinePayType.Wechat,
};

/** List rows carry the wallet as a word, loaded bills as a pay type. */
export function onlinePayTypeOf(value?: number | string | null): OnlinePayType | undefined {
  if (value == null || value === '') return;
  const word = Object.values(OnlinePayType).find((type) => type === value);
  return word ?? BY_PAY_TYPE[value] ?? OnlinePayType.Undefine;
}
