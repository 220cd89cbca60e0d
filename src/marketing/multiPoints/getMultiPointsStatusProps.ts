import { t } from '../../core/texts/i18n';

/** The tag of an automatic multiple, by its rule's state. */
export function getMultiPointsStatusProps(state?: number) {
  if (state === 1) return { text: t('inForce'), status: 'success' } as const;
  return { text: t(state === 0 ? 'isStopped' : 'notSet'), status: 'default' } as const;
}
