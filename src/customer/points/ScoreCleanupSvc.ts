import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { recordIn } from './ScoreRuleTypes';

/** Points are cleared once a year, or end after a time; never both. */
export type CleanupKind = 'clear' | 'expiry';

const CODES: Record<CleanupKind, string> = {
  clear: 'score_auto_clear_config',
  expiry: 'score_auto_expire_config',
};

const NUMBERS = ['flag', 'month', 'day', 'months'] as const;

export interface CleanupConfig extends Partial<Record<(typeof NUMBERS)[number], number>> {
  periodType?: string;
}

export class ScoreCleanupConflict extends Error {
  constructor(readonly conflictingRule: CleanupKind) {
    super(conflictingRule);
  }
}

async function readText(kind: CleanupKind): Promise<unknown> {
  const { unitId } = stores.commonStore;
  const { data } = await ParameterSvc.ofUnit({ codes: CODES[kind], ownerId: unitId });
  return data?.[CODES[kind]];
}

async function loadCleanupConfig(kind: CleanupKind): Promise<CleanupConfig> {
  const record = recordIn<CleanupConfig>(await readText(kind));
  const numbers = NUMBERS.filter(
    (field) => record[field] !== undefined && String(record[field]) !== '',
  );
  return {
    ...record,
    ...Object.fromEntries(numbers.map((field) => [field, Number(record[field])])),
  };
}

function saveCleanupConfig(kind: CleanupKind, val: CleanupConfig) {
  const entry = { code: CODES[kind], domainKind: 'business', val };
  const data = [{ ...entry, ownerId: stores.commonStore.unitId }];
  return ParameterSvc.save({ jsonParam: { ownerKind: '7', data } });
}

/**
 * Saves one of the two while the other is off. Where that one is on, the user is asked first; a save
 * that then fails leaves it as it was.
 */
async function runWithCleanupExclusion<Result>(
  conflictingKind: CleanupKind,
  confirmed: boolean,
  save: () => Promise<Result>,
  validate: () => void,
): Promise<Result> {
  const other = await loadCleanupConfig(conflictingKind);
  validate();
  if (other.flag !== 1) return save();
  if (!confirmed) throw new ScoreCleanupConflict(conflictingKind);
  await saveCleanupConfig(conflictingKind, { ...other, flag: 0 });
  try {
    return await save();
  } catch (error) {
    await saveCleanupConfig(conflictingKind, other).catch(() => {
      throw new CleanupIsOff(conflictingKind, error as Error);
    });
    throw error;
  }
}

/** The save failed, and the rule that was switched off for it couldn't be switched on again. */
class CleanupIsOff extends Error {
  constructor(
    readonly kind: CleanupKind,
    override readonly cause: Error,
  ) {
    super(
      `${cause.message}\n${t(kind === 'clear' ? 'scoreClearIsOffNow' : 'scoreExpiryIsOffNow')}`,
    );
  }
}

export const ScoreCleanupSvc = {
  readText,
  loadCleanupConfig,
  saveCleanupConfig,
  runWithCleanupExclusion,
};
