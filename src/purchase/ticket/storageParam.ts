import type { ElectronDetailStore } from './ElectronDetailStore';

/** Names a receipt to the page that puts its goods into stock, as the code on a paper does. */
export function storageParam({ params, main }: Pick<ElectronDetailStore, 'params' | 'main'>) {
  const { sn, from, type } = params;
  return {
    sn,
    epid: main.epid,
    billid: main.billId,
    from: from || 'serviceAccount',
    ...(type && { type }),
  };
}
