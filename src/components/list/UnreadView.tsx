import { t } from '../../core/texts/i18n';
import { EmptyView } from './EmptyView';

/** Stands where a page would show what it couldn't read, which isn't "nothing". */
export function UnreadView({ onRetry }: { onRetry: () => void }) {
  return <EmptyView desc={t('listFailed')} containReload onReloadHandler={onRetry} />;
}
