import { Base64 } from '../core/Base64';
import { t } from '../core/texts/i18n';

const FirmwareUpgradeStep = { DOWNLOAD: 0, WRITE: 1 } as const;

export type FirmwareUpgradeStep = (typeof FirmwareUpgradeStep)[keyof typeof FirmwareUpgradeStep];

export interface FirmwareInfo {
  name: string;
  upgradeUrl: string;
}

export const FirmwareUpgradeSvc = {
  /** A printer's firmware as Base64, ready to be written to it. */
  async downloadFirmware({ name, upgradeUrl }: FirmwareInfo): Promise<string> {
    kzlog(`固件升级参数 name=${name} fileUrl=${upgradeUrl}`);
    kzlog('开始下载固件');
    const answer = await fetch(upgradeUrl);
    const bytes = new Uint8Array(await answer.arrayBuffer());
    // The login page of a public network comes with status 200, too, and would ruin the printer.
    const isPage = answer.headers.get('Content-Type')?.includes('text/html');
    if (answer.status !== 200 || !bytes.length || isPage) {
      throw new Error(t('firmwareDownloadFailed'));
    }
    kzlog('固件下载成功');
    return Base64.encodeBytes(bytes);
  },
};
