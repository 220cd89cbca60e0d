import axios from 'axios';
import type { KZError } from './KZError';
import { NetErrorType } from './NetErrorType';

/** Whether a request ended because somebody cancelled it, which nobody needs to be told. */
export function isCancel(error: unknown) {
  return axios.isCancel(error) || (error as KZError)?.type === NetErrorType.cancelRequest;
}
