/*
 * Decides whether a failed request is reported and puts its outcome into a status word. Frequent
 * failures, such as time-outs and ended sessions, are only sampled, while others are reported in
 * full. Both functions read the same request record, whose fields may all be absent.
 */
import { isCancel } from './isCancel';
import type { KZError, Refused } from './KZError';
import { SESSION_ENDED, speaksOfSession } from './sessionEnded';

interface RequestRecord {
  requestData?: { apiKey?: string };
  responseData?: Refused;
  status?: number;
  error?: Partial<KZError>;
}

const REPORTED_SHARE_OF_NOISE = 0.05;

/**
 * Parts of messages, matched anywhere and with their case: 'timeout' also catches 'timeout of
 * 5000ms exceeded'.
 */
const NOISE = [
  'timeout',
  'Network Error',
  SESSION_ENDED,
  '网络未连接',
  '不给力',
  '缺少sessionId参数',
];

/** Whether a failure is worth a report. */
export function crashUploadInterceptor(
  info: RequestRecord = {},
  error?: Partial<KZError>,
): boolean {
  if (info.requestData?.apiKey === 'vx-ss-mall-trustLoginMall') {
    // For this call the answer's code alone decides; without a code the failure is reported.
    return ![-2001, -10].includes(info.responseData?.code as number);
  }
  const message: string = (error ?? info.error)?.message ?? '';
  // The answer's data is looked at too, since a message in another language matches none of the
  // texts.
  const isLoggedOut = speaksOfSession({ message, extErrorInfo: info.responseData });
  if (!isLoggedOut && !NOISE.some((text) => message.includes(text))) return true;
  // About one in twenty gets through.
  return Math.random() < REPORTED_SHARE_OF_NOISE;
}

const STATUS_TEXTS: Record<number, string> = {
  200: 'ok',
  400: 'invalid_argument',
  401: 'unauthenticated',
  403: 'permission_denied',
  404: 'not_found',
  409: 'already_exists',
  429: 'resource_exhausted',
  499: 'cancelled',
  500: 'internal_error',
  501: 'unimplemented',
  503: 'unavailable',
  504: 'deadline_exceeded',
};

/** The outcome of one request in the words of a crash report. */
export function getStatusTextByInfo({ status, error }: RequestRecord, code?: number) {
  // The business codes go first, because a refusal can arrive with status 200.
  if (code === -1) return 'unavailable';
  if (code === -15) return 'already_exists';
  if (status === 200) return 'ok';
  if (isCancel(error)) return 'cancelled';
  if (!status)
    return error?.message?.includes('timeout') ? 'resource_exhausted' : 'invalid_argument';
  // Exact statuses go before the ranges: 409 gives 'already_exists', while 418 falls to
  // 'invalid_argument' and 302 ends as 'unknown'.
  if (STATUS_TEXTS[status]) return STATUS_TEXTS[status];
  if (status >= 200 && status < 300) return 'ok';
  if (status >= 400 && status < 500) return 'invalid_argument';
  return status >= 500 ? 'internal_error' : 'unknown';
}
