/** The `typeId` of an online payment while nobody knows yet from which wallet it comes. */
export const UN_PAY_ONLINE_TYPEID = 16384;

/** By the channel of an account, the `typeId` under which its money stands in a bill's pay ways. */
export const PayTypes: Record<number, number | undefined> = {
  0: 1,
  1: 2,
  4: 256,
  5: UN_PAY_ONLINE_TYPEID,
  7: UN_PAY_ONLINE_TYPEID,
  10000: 4,
};

/** The wallet of a completed online payment: 256 WeChat, 2 Alipay. */
export function convertToAccountType(typeId: number) {
  return typeId - UN_PAY_ONLINE_TYPEID;
}
