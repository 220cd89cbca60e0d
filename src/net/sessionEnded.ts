import type { KZError } from './KZError';

/** How a refusal begins where the server knows no other sign, whatever language is spoken. */
export const SESSION_ENDED = '会话已失效';

/** The server doesn't know the session any more: it says so in the answer, and its words are for people. */
export const speaksOfSession = ({
  message,
  extErrorInfo,
}: Pick<KZError, 'message' | 'extErrorInfo'>) =>
  Boolean(extErrorInfo?.data?.isLoggedOut) || message.includes(SESSION_ENDED);
