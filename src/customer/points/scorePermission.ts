import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';

export const hasScoreEditPermission = () => PermissionSvc.hasPermission(Features.score.edit);

/** A shop that shares the points of its chain changes no rules, whoever the user is. */
export const canEditScoreRules = () =>
  hasScoreEditPermission() && !stores.commonStore.useChainScore;

export function assertScoreEditPermission(bossOnly = false) {
  if (!canEditScoreRules() || (bossOnly && !stores.userStore.isBoss())) {
    throw new Error(t('scoreRulesViewOnly'));
  }
}
