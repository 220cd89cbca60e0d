import type { TextKey } from '../../core/texts/i18n';
import type { BillGroupon } from './BillHistoryRow';

interface Badge {
  messageKey: TextKey;
  tone: 'revoke' | 'consume' | 'failure';
}

const revoked: Record<string, Badge> = {
  '-1': { messageKey: 'revokeFail', tone: 'revoke' },
  1: { messageKey: 'rollbacking', tone: 'revoke' },
  2: { messageKey: 'rolledBack', tone: 'revoke' },
};

const consumed: Record<string, Badge> = {
  1: { messageKey: 'writtenOff', tone: 'consume' },
  0: { messageKey: 'In write-off', tone: 'consume' },
  '-1': { messageKey: 'Failure to write off', tone: 'failure' },
};

/** What became of the vouchers of a bill. */
export function getDuoCouponBadge(billGroupon?: BillGroupon): Badge | undefined {
  if (billGroupon?.revokeFlag === undefined) return undefined;
  const { revokeFlag, consumeFlag } = billGroupon;
  return revokeFlag === 0 ? consumed[String(consumeFlag)] : revoked[revokeFlag];
}
