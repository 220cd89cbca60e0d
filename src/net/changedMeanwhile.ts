import type { KZError } from './KZError';

/** The server's refusal of a form whose record is another one by now than on the sender's screen. */
export const CHANGED_MEANWHILE = -5005;

export const isChangedMeanwhile = (error: unknown) =>
  (error as Partial<KZError>)?.errorCode === CHANGED_MEANWHILE;
