import type { TextKey } from '../../core/texts/i18n';

const STATES: Record<number, TextKey> = {
  0: 'withdrawalUnderWay',
  1: 'withdrawalDone',
  [-1]: 'withdrawalFailed',
};

/** What became of a withdrawal. The server may know further states. */
export const withdrawalState = (state: number): TextKey => STATES[state] ?? 'unknownState';
