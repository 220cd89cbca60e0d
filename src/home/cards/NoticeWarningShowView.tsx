import { t } from '../../core/texts/i18n';
import { HomeNotice } from './HomeNotice';

interface Props {
  salesEndDateCount: number;
  onItemClick: () => void;
}

/** Reminds of goods whose sale ends. */
export function NoticeWarningShowView({ salesEndDateCount, onItemClick }: Props) {
  return <HomeNotice text={t('salesEndDateTip', { salesEndDateCount })} onPress={onItemClick} />;
}
