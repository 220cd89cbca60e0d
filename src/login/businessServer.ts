import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import type { Line } from '../net/LineSwitcher';
import { NetClient } from '../net/NetClient';
import { sdnSvc } from '../net/sdnSvc';
import { crashReport } from '../platform/crashReport';

type ServerUrl = string | { domainUrl?: string; ipUrl?: string };

interface ServerLookup {
  urls?: ServerUrl[];
  clusterId?: number;
  proAuthType?: string | number;
}

/** The account that a one-tap login belongs to. */
interface FlashLookup extends ServerLookup {
  mockToken: string;
  deviceNo: string;
}

export interface ServerLines {
  urls: Line[];
  clusterId: number;
}

export const BUSINESS_DOMAIN = 'qtr';
const LOOKUP_TIMEOUT_MS = 5000;
const PRODUCT_TYPE = '8';

const toServerUrl = (url: ServerUrl) => (typeof url === 'string' ? { domainUrl: url } : url);

export function formatBusinessServerUrls(urls: unknown): Line[] {
  if (!Array.isArray(urls)) return [];
  return urls
    .map(toServerUrl)
    .flatMap(({ domainUrl, ipUrl }) => (domainUrl ? sdnSvc.formatGroupUrl(domainUrl, ipUrl) : []));
}

export async function resolveBusinessServerURL(
  { urls, clusterId = 0, proAuthType }: ServerLookup = {},
  account: string,
  traceId?: string,
): Promise<ServerLines> {
  const lines = formatBusinessServerUrls(urls);
  if (!lines.length) {
    kzlog(String(traceId));
    crashReport.captureMessage(`获取业务地址失败[${account}]`, {
      tags: { type: 'fetch-server' },
      fingerprint: ['fetch-server'],
    });
    throw new Error(t('noServerValid'));
  }
  kzconsole.log(`基础业务服务器地址获取成功:${lines[0].domain}`);
  stores.commonStore.setIsSaas(String(proAuthType) === '1');
  return { urls: lines, clusterId };
}

const configurationCentre = () => `${sdnSvc.getCurrentUseLineByCode('confc')}api.do`;

/** Where the account's business server answers. */
export async function fetchBusinessServerURL(account: string) {
  const apiKey = 'vx-config-ugr-tenant-device-getServerURLByDevice';
  const { data, globalId } = await NetClient.postFullUrl<ServerLookup | undefined>(
    configurationCentre(),
    { apiKey, bdomainCode: BUSINESS_DOMAIN, deviceNo: account },
    { timeout: LOOKUP_TIMEOUT_MS },
  );
  return resolveBusinessServerURL(data, account, globalId);
}

/** The same for a one-tap login, which also tells the account. */
export async function getServerURLByFlashToken(flashToken: string) {
  const apiKey = 'vx-config-ugr-tenant-device-getServerURLByFlashToken';
  const jsonParam = { flashToken, bdomainCode: BUSINESS_DOMAIN, productType: PRODUCT_TYPE };
  const { data, globalId } = await NetClient.post<FlashLookup>(
    configurationCentre(),
    { apiKey, jsonParam },
    { timeout: LOOKUP_TIMEOUT_MS },
  );
  const { mockToken, deviceNo } = data;
  const lines = await resolveBusinessServerURL(data, deviceNo, globalId);
  return { ...lines, account: deviceNo, mockToken: mockToken };
}
