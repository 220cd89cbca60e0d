import dayjs from 'dayjs';
import { AppConfig } from '../core/AppConfig';
import { appVersion } from '../platform/appVersion';
import { device } from '../platform/device';
import { NetClient, type Params } from './NetClient';

/** Sends one event of the usage statistics; nobody waits for it, nobody hears of a failure. */
export function doMd(fields: Params, url = AppConfig.analyticsUrl) {
  const event = {
    ...fields,
    event: 'vornex_front',
    datetime: dayjs().format('YYYY-MM-DD HH:mm:ss'),
    type: 'md',
    productVersion: appVersion,
    systemVersion: device.systemVersion,
    // The statistics need no session.
    sessionId: undefined,
  };
  const httpHeader = { 'Content-Type': 'application/json' };
  const send = () => NetClient.postFullUrl(url, event, { repeatTimes: 0, httpHeader });
  // What the user did comes into sight first.
  setTimeout(() => send().catch(() => undefined));
}
