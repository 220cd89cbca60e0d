import { t } from '../../core/texts/i18n';

/** The shops in which a coupon holds, as a text. */
export function shopNames(chainOrgs?: { orgsName?: string[] }) {
  if (!chainOrgs) return '';
  return chainOrgs.orgsName?.join() || t('allShops');
}
