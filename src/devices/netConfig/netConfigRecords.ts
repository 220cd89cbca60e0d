/*
 * Names the steps of a set-up and writes them down in two ways: as free text in the print log
 * under one tag, and as a structured record for the usage statistics.
 */
import { track } from '../../core/usage/track';
import { PrintLog } from '../../print/PrintLog';

/** What a set-up went through, as the maker's statistics call it. */
export const NetConfigStep = {
  enter: '进入',
  unsupported: '机型不支持回退小程序',
  register: '注册设备',
  probe: '探测网关',
  qr: '生成二维码',
  send: '下发配网信息',
  verify: '上线确认',
  hotspot: '自动连热点',
  fallback: '回退小程序',
} as const;

/**
 * `sendOutcome` fills in all but `step`, which its caller has to add.
 */
export interface NetConfigRecord {
  step: string;
  success?: boolean;
  durationMs?: number;
  attempts?: number;
  reason?: string;
}

export const NET_CONFIG_LOG_TAG = 'CloudDeviceNetConfig';

export const defaultNetConfigLogger = (text: string) => PrintLog.log(NET_CONFIG_LOG_TAG, text);

export const defaultNetConfigTracker = (record: NetConfigRecord) =>
  track('UA_CLOUD_DEVICE_NET_CONFIG', record);
