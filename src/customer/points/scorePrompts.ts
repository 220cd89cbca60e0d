import { AppAlert } from '../../components/popup/AppAlert';
import { type TextKey, t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { ScoreCleanupConflict } from './ScoreCleanupSvc';

/** Offers to switch off the rule that stands in the way. False where the error is another one. */
export function presentCleanupConflict(
  error: unknown,
  onContinue: () => void,
  onCancel?: () => void,
): boolean {
  if (!(error instanceof ScoreCleanupConflict)) return false;
  const isClearing = error.conflictingRule === 'clear';
  const message = isClearing ? 'scoreCleanupCloseClearPrompt' : 'scoreCleanupCloseExpiryPrompt';
  const goOn = isClearing ? 'scoreCleanupCloseClearContinue' : 'scoreCleanupCloseExpiryContinue';
  AppAlert.alert(
    t('hint'),
    t(message),
    [
      { text: t('cancel'), onPress: () => onCancel?.() },
      { text: t(goOn), onPress: onContinue },
    ],
    { onSuppressed: onCancel },
  );
  return true;
}

interface SavedSetting {
  setting: TextKey;
  result: PromiseSettledResult<unknown>;
  /** The chain's headquarters may have the say in it. */
  chainControlledRule: boolean;
}

const CHAIN_CONTROLLED = 'chain_ctrl_operation_forbidden';

function failure({ setting: key, result, chainControlledRule }: SavedSetting) {
  const setting = t(key);
  const error = (result as PromiseRejectedResult).reason as Partial<KZError> | undefined;
  if (chainControlledRule && error?.extErrorInfo?.msgId === CHAIN_CONTROLLED) {
    return t('scoreRulesChainControlled', { setting });
  }
  const reason = error?.message || t('scoreCleanupActionFailed');
  return t('scoreRulesSettingFailed', { setting, reason });
}

/** Sums up which of several settings were saved, and why others weren't. */
export function formatScoreSaveFailure(entries: readonly SavedSetting[]) {
  const saved = entries
    .filter(({ result }) => result.status === 'fulfilled')
    .map(({ setting }) => t('scoreRulesSettingSaved', { setting: t(setting) }));
  const failed = entries.filter(({ result }) => result.status !== 'fulfilled').map(failure);
  return [saved.join('\n'), failed.join('\n')].filter(Boolean).join('\n\n');
}
