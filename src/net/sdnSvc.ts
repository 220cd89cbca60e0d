import { AppConfig } from '../core/AppConfig';
import { t } from '../core/texts/i18n';
import { crashReport } from '../platform/crashReport';
import { type LineGroup, LineSwitcher } from './LineSwitcher';
import { NetClient } from './NetClient';

const REPORTED_SHARE_OF_SWITCHES = 0.2;

function group(code: string, name: () => string, condition: LineGroup['condition']): LineGroup {
  return {
    code,
    condition,
    lines: [],
    get name() {
      return name();
    },
  };
}

/** The lines to every service. */
export const sdnSvc = new LineSwitcher({
  lineGroups: [
    group('confc', () => t('centralArea'), { total: 2, fail: 1 }),
    group('base', () => t('mainBusiness'), { total: 3, fail: 2 }),
    group('oa', () => 'OA', { total: 3, fail: 2 }),
    group('amkt', () => t('appMarket'), { total: 3, fail: 2 }),
    group('imgUpload', () => t('uploadPic'), { total: 2, fail: 1, dontCheckSelf: true }),
    group('printer', () => t('print'), { total: 2, fail: 1 }),
    group('oa', () => 'OA', { total: 2, fail: 1 }),
  ],
  onLinesSet(code, urls) {
    if (code === 'base') NetClient.setRequestConfig({ serverList: urls });
  },
  onLineChange(code, url) {
    if (code === 'base') NetClient.setBaseUrl(url);
  },
  onSuccess(code, url, switched) {
    if (!switched || Math.random() >= REPORTED_SHARE_OF_SWITCHES) return;
    crashReport.captureMessage(`sdn线路切换[${url}]`, {
      tags: { type: 'sdn-switch', 'sdn-lineCode': code },
      fingerprint: [url],
    });
  },
  log: (message) => globalThis.kzlog?.(message),
  getTestLineUrl(lineUrl) {
    const service = lineUrl.replace('api.do', '').replace('callInterface.do', '');
    return `${service}check.do?svc=checkSdn&tsSdnClient=${Date.now()}`;
  },
});

NetClient.setRequestConfig({ sdnSvc });

// The first servers: who they are is asked before anybody has logged in.
for (const code of ['confc', 'amkt']) {
  sdnSvc.setLinesByCode([{ domain: `${AppConfig.serverUrl}/` }], code);
}
