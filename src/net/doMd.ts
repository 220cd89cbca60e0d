import dayjs from 'dayjs';
import { AppConfig } from '../core/AppConfig';
import { shopNow } from '../core/numbers/DateUtl';
import { appVersion } from '../platform/appVersion';
import { device } from '../platform/device';
import { NetClient, type Params } from './NetClient';

const PAUSE_MS = 500;
const waiting: (() => Promise<unknown>)[] = [];

/** One after the other, and only while the line has nothing better to do. */
async function sendWhenQuiet() {
  if (!NetClient.isBusy()) {
    await waiting[0]().catch(() => undefined);
    waiting.shift();
  }
  if (waiting.length) setTimeout(sendWhenQuiet, PAUSE_MS);
}

/** Sends one event of the usage statistics; nobody waits for it, nobody hears of a failure. */
export function doMd(fields: Params, url = AppConfig.analyticsUrl) {
  const event = {
    ...fields,
    event: 'vornex_front',
    datetime: dayjs(shopNow()).format('YYYY-MM-DD HH:mm:ss'),
    type: 'md',
    productVersion: appVersion,
    systemVersion: device.systemVersion,
    // The statistics need no session.
    sessionId: undefined,
  };
  const httpHeader = { 'Content-Type': 'application/json' };
  waiting.push(() => NetClient.postFullUrl(url, event, { repeatTimes: 0, httpHeader }));
  if (waiting.length === 1) setTimeout(sendWhenQuiet);
}
