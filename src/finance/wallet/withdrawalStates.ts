import type { TextKey } from '../../core/i18n';

/** What became of a withdrawal. */
export const withdrawalStates: Record<number, TextKey> = {
  0: 'withdrawalUnderWay',
  1: 'withdrawalDone',
  [-1]: 'withdrawalFailed',
};
