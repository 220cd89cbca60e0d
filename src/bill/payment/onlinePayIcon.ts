import { AccountIconType } from '../../components/icons/AccountIcons';
import { convertToAccountType } from '../PayTypes';
import { isOnline } from './onlineWays';

const WALLETS: Record<number, AccountIconType> = {
  2: AccountIconType.Alipay,
  256: AccountIconType.Wechat,
};

interface Way {
  typeId: number;
  tallyType: number | string;
}

/** The wallet that paid online; nothing where nobody pays like that. */
export function onlinePayIcon(payways: readonly Way[]): AccountIconType | undefined {
  const online = payways.filter(isOnline);
  const wallets = online.flatMap(({ typeId }) => WALLETS[convertToAccountType(typeId)] ?? []);
  return online.length ? (wallets[0] ?? AccountIconType.OnlinePay) : undefined;
}
