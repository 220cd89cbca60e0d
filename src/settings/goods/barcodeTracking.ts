import { track } from '../../core/usage/track';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BarcodeMode } from './BarcodeMode';
import type { RuleItem } from './barcodeRule';

let uses = 0;

/** Tells one visit or attempt from every other. */
export function trackingId() {
  uses += 1;
  return `${Date.now()}-${uses}`;
}

const SHORT_CODE = /^-?[A-Za-z0-9][\w.-]{0,98}$/;

/** A refusal is certain. After any other failure nobody knows what the server did. */
export function saveErrorResult({ type, errorCode }: Partial<KZError>) {
  const code = String(errorCode ?? '');
  return type === NetErrorType.BusinessError && SHORT_CODE.test(code)
    ? { result: '失败', errorType: 'business', errorCode: code }
    : { result: '结果未知', errorType: 'unknown' };
}

/** What the statistics learn of a rule: its parts, not its words. */
export const ruleSummary = (items: readonly RuleItem[]) => ({
  ruleParts: items.map(({ kind }) => kind).join(),
  ruleLength: items.length,
});

const MODE_NAMES: Record<string, string> = {
  [BarcodeMode.rule]: 'rule',
  [BarcodeMode.sequence]: 'sequence',
};

export const modeName = (mode: string) => MODE_NAMES[mode] ?? 'unknown';

const SOURCES = ['setting', 'global_search'];

/** Records what is done in one visit to the page. */
export class BarcodeTracking {
  private readonly pageSessionId = trackingId();
  private readonly source: string;

  constructor(source: string | undefined) {
    this.source = source && SOURCES.includes(source) ? source : 'unknown';
  }

  /** `mode` is absent until it has been read. */
  step(mode: string | undefined, path2: string, path3: string, fields: object = {}) {
    const path4 = mode === BarcodeMode.rule ? '条码规则模式' : '序列模式';
    track('UA_SETTING', {
      step: '条码设置',
      path2,
      path3,
      pageSessionId: this.pageSessionId,
      ...(mode === undefined ? { modeBefore: 'unknown' } : { path4 }),
      source: this.source,
      ...fields,
    });
  }
}
