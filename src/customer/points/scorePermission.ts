import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';

export const hasScoreEditPermission = () => PermissionSvc.hasPermission(Features.score.edit);

/** A shop that shares the points of its chain changes no rules, whoever the user is. */
export const canEditScoreRules = () =>
  hasScoreEditPermission() && !stores.commonStore.useChainScore;

export function assertScoreEditPermission(bossOnly = false) {
  if (!canEditScoreRules() || (bossOnly && !stores.userStore.isBoss())) {
    throw new Error(t('scoreRulesViewOnly'));
  }
}
