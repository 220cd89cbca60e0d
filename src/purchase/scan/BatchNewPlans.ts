import { runInAction } from 'mobx';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { IConflictSPUErrorType } from '../../goods/editor/ScanStorageTypes';
import { ScanStorageApi } from './ScanStorageApi';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import { normalizeScanStorageCode, type ScanStyle } from './ScanStyle';

/** The code under which a style becomes new goods, in place of one that is in use. */
export interface BatchNewPlan {
  spuOrigId: string;
  /** The supplier's code for which it was made. */
  sourceCode: string;
  code: string;
}

const MOST_AT_ONCE = 100;

const { DRES_CODE_REPEAT, BILL_DRES_CODE_REPEAT, BIND_CHAIN_SPU } = IConflictSPUErrorType;
const ABOUT_CODES: string[] = [DRES_CODE_REPEAT, BILL_DRES_CODE_REPEAT, BIND_CHAIN_SPU];

/** Which of some codes goods of the shop have. */
export async function queryBatchNewCodes(codes: string[]): Promise<Set<string>> {
  const taken = new Set<string>();
  for (let start = 0; start < codes.length; start += MOST_AT_ONCE) {
    const some = codes.slice(start, start + MOST_AT_ONCE);
    const { data } = await ScanStorageApi.checkCodes({
      jsonParam: some.map((checkToken) => ({ checkType: 1, checkToken })),
    });
    for (const code of some) {
      const flag = String(data?.[code]?.flag);
      if (!['0', '1'].includes(flag)) throw new Error(t('scanConflictBatchQueryUnknown'));
      if (flag === '1') taken.add(code);
    }
  }
  return taken;
}

/** The old code, the day, and from the second try on a number. */
const codeFor = (source: string, day: string, attempt: number) =>
  [source.trim(), day, ...(attempt ? [attempt + 1] : [])].join('-');

/** Gives each style a code that neither the bill nor the shop has. */
export async function allocateConflictBatchNewCodes(
  styles: { id: string; sourceCode: string }[],
  occupied: ReadonlySet<string>,
  day: string,
): Promise<BatchNewPlan[]> {
  const plans = new Map<string, BatchNewPlan>();
  const used = new Set(occupied);
  const attempts = new Map<string, number>();
  let open = styles;
  while (open.length) {
    const tried = open.map(({ id, sourceCode }) => {
      let attempt = attempts.get(id) ?? 0;
      while (used.has(normalizeScanStorageCode(codeFor(sourceCode, day, attempt)))) attempt += 1;
      const code = codeFor(sourceCode, day, attempt);
      attempts.set(id, attempt + 1);
      used.add(normalizeScanStorageCode(code));
      return { spuOrigId: id, sourceCode, code };
    });
    const taken = await queryBatchNewCodes(tried.map(({ code }) => code));
    for (const plan of tried) if (!taken.has(plan.code)) plans.set(plan.spuOrigId, plan);
    open = open.filter(({ id }) => !plans.has(id));
  }
  return [...plans.values()];
}

export class BatchNewPlans {
  constructor(private readonly store: ScanStorageStoreV2) {}

  /** Styles that would be new goods, but not under their code. */
  getBatchNewCandidates(): ScanStyle[] {
    return this.store.leftStyles.filter(
      ({ isManualCodeTarget, covers, plan, record, errors }) =>
        isManualCodeTarget &&
        !covers &&
        !plan &&
        record.providerStyleCode.trim() &&
        errors.some(({ type, handled }) => !handled && ABOUT_CODES.includes(type)),
    );
  }

  /** New codes for all of them at once. */
  async generateConflictBatchNew() {
    const { store } = this;
    const candidates = this.getBatchNewCandidates();
    if (!candidates.length) return;
    const snapshot = store.snapshot();
    const others = store.leftStyles.filter((style) => !candidates.includes(style));
    const plans = await allocateConflictBatchNewCodes(
      candidates.map(({ id, record }) => ({ id, sourceCode: record.providerStyleCode })),
      new Set(others.map(({ code }) => normalizeScanStorageCode(code))),
      DateUtl.currentDate().slice(5).replace('-', ''),
    );
    if (store.snapshot() !== snapshot) throw new Error(t('scanConflictBatchChanged'));
    runInAction(() => {
      for (const plan of plans) {
        store.batchNewPlans.set(plan.spuOrigId, plan);
        store.conflictSPUs.delete(plan.spuOrigId);
        // A code that was typed would go before it.
        const { code: _code, ...edit } = store.userCustomEditSPUs.get(plan.spuOrigId) ?? {};
        store.userCustomEditSPUs.set(plan.spuOrigId, edit);
      }
    });
  }
}
