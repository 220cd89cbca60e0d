import { useLayoutEffect } from 'react';
import { t } from '../../core/texts/i18n';
import { AppAlert } from '../popup/AppAlert';
import { reasonOf } from '../popup/showError';
import { EmptyView } from './EmptyView';

interface Props {
  /** Why, where the page knows. */
  error?: unknown;
  onRetry: () => void;
}

/** Why something is missing, for a page that says so in its place: no dialogue tells it again. */
export function useReason(error: unknown) {
  const reason = reasonOf(error);
  // Before whoever has begun the reading tells how it ended.
  useLayoutEffect(() => {
    if (reason) AppAlert.noteSaid(reason);
  }, [reason]);
  return reason;
}

/** Stands where a page would show what it couldn't read, which isn't "nothing". */
export function UnreadView({ error, onRetry }: Props) {
  const reason = useReason(error) ?? t('listFailed');
  return <EmptyView desc={reason} containReload onReloadHandler={onRetry} />;
}
