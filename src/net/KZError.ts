import type { ServerResponse } from './NetClient';
import type { NetErrorType } from './NetErrorType';
import type { SavedRecord } from './SavedRecordSvc';

/** What a refusal may say besides its words. */
export interface Refusal extends Partial<SavedRecord> {
  isLoggedOut?: boolean;
  isUnknownNumber?: boolean;
  /** Where the user can go on: "upgrade" or "localNavigate", the latter with a page. */
  type?: string;
  localScreen?: string;
  webUrl?: string;
  enableCancel?: boolean | null;
  /** Goods that somebody else has dealt with meanwhile. */
  outdated?: string[];
  /** Goods that can't be bought so: ids that are joined by ",", or JSON text. */
  tenantSpuIds?: string;
  skuInfos?: string;
  /** Goods that were made: ids that are joined by ",". */
  ids?: string;
  /** The earlier day whose money would move. */
  proDate?: string;
}

/** The whole answer of a refusal. */
export type Refused = Partial<ServerResponse<Refusal>>;

interface Details {
  errorCode?: number;
  extErrorInfo?: Refused;
  response?: { status: number; data: unknown };
}

/** How every request fails. It never holds what was sent, since errors are logged and reported. */
export class KZError extends Error {
  override name = 'KZError';
  /** The server's code of a refusal. */
  errorCode?: number;
  extErrorInfo?: Refused;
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
