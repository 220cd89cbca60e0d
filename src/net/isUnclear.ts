import type { KZError } from './KZError';
import { NetErrorType } from './NetErrorType';

const DECIDED: string[] = [NetErrorType.BusinessError, NetErrorType.requestSettingError];

/** Whether the server may have done what it was asked although nobody said so. */
export const isUnclear = ({ type }: Partial<KZError>) =>
  Boolean(type) && !DECIDED.includes(String(type));
