import type { ServerResponse } from './NetClient';
import type { NetErrorType } from './NetErrorType';

interface Details {
  code?: string;
  errorCode?: number;
  extErrorInfo?: ServerResponse;
  response?: { status: number; data: unknown };
}

/** How every request fails. It never holds what was sent, since errors are logged and reported. */
export class KZError extends Error {
  override name = 'KZError';
  /** The HTTP client's own code, such as "ETIMEDOUT". */
  code?: string;
  /** The server's code of a refusal. */
  errorCode?: number;
  /** The whole answer of a refusal. */
  extErrorInfo?: ServerResponse;
  response?: { status: number; data: unknown };

  constructor(
    readonly type: NetErrorType,
    message: string,
    details: Details = {},
  ) {
    super(message);
    Object.assign(this, details);
  }
}
