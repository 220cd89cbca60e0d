import type { KZError } from './KZError';
import { NetErrorType } from './NetErrorType';

/** Whether a request ended because somebody cancelled it, which nobody needs to be told. */
export const isCancel = (error: unknown) => (error as KZError)?.type === NetErrorType.cancelRequest;
