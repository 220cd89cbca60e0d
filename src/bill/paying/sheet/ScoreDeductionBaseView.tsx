import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { t } from '../../../core/i18n';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { ScoreRedeemFields } from '../points/ScoreRedeemFields';
import { useScoreRedeem } from '../points/useScoreRedeem';
import { ToolCard } from './ToolCard';

export interface ScoreDeductionProps {
  page: BillPayingScreenStore;
  store: SaleEditorStore;
  onClose: () => void;
}

/** Lets as many points pay as are typed, in whole steps of the shop's rule. */
export function ScoreDeductionBaseView({ page, store, onClose }: ScoreDeductionProps) {
  const { redeem, ...typed } = useScoreRedeem(store);
  const { allScore } = store.scorePayment.scoreDeductionItem ?? {};
  return (
    <ToolCard
      title={t('scoreDeduction')}
      subtitle={`${t('scoreOfCustomer')}${allScore ?? 0}`}
      onClose={onClose}
    >
      <ScoreRedeemFields {...typed} />
      <ConfirmButton
        text={t('confirm')}
        onPress={() => {
          if (!redeem()) return;
          page.scoreChanged();
          onClose();
        }}
      />
    </ToolCard>
  );
}
