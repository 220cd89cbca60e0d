import type { KZError } from './KZError';
import { NetErrorType } from './NetErrorType';

/** The server has answered, and said no: asked again, it would say the same. */
export const isRefusal = (error: unknown) =>
  (error as Partial<KZError>)?.type === NetErrorType.BusinessError;

/** Its code where it neither asks anything nor tells more than its words. */
export const PLAIN_REFUSAL = -1;
