/**
 * Names the kinds of failure as string constants; the type of the same name is their union.
 */
export const NetErrorType = {
  BusinessError: 'BusinessError',
  HttpError: 'HttpError',
  TimeOut: 'TimeOut',
  NotInternet: 'NotInternet',
  UnknownError: 'UnknownError',
  cancelRequest: 'cancelRequest',
  requestSettingError: 'requestSettingError',
} as const;

export type NetErrorType = (typeof NetErrorType)[keyof typeof NetErrorType];
