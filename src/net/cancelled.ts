import { KZError } from './KZError';
import { NetErrorType } from './NetErrorType';

/** How work ends whose shop is no longer the current one: nobody needs to hear of it. */
export const cancelled = () => new KZError(NetErrorType.cancelRequest, 'cancel request');
