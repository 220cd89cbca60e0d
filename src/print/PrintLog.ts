import { brand, modelName } from 'expo-device';
import { AppConfig } from '../core/AppConfig';
import { NetClient, type Params } from '../net/NetClient';
import { appVersion } from '../platform/appVersion';
import { device } from '../platform/device';

const JSON_HEADER = { 'Content-Type': 'application/json' };

/** What printers do, in the log and for the maker's statistics. */
export const PrintLog = {
  log(tag: string, text: string | number = '') {
    kzlog(`${tag}:${text}`);
  },

  error(tag: string, error?: Partial<Error>) {
    kzlog(`${tag}${error?.message ?? ''}`);
  },

  /** How a print went. Nobody waits for the report, nobody hears of its failure. */
  printResult(fields: Params) {
    const report = {
      type: 'md',
      event: 'qk_print_log',
      d_brand: brand ?? '',
      d_deviceId: modelName ?? '',
      d_readableVersion: appVersion,
      d_systemVersion: device.systemVersion,
      ...fields,
    };
    NetClient.postFullUrl(AppConfig.analyticsUrl, report, {
      repeatTimes: 0,
      httpHeader: JSON_HEADER,
    }).catch(() => undefined);
  },
};
