import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { figureText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { lackText } from '../points/lackText';
import { ScoreRedeemFields } from '../points/ScoreRedeemFields';
import { useScoreRedeem } from '../points/useScoreRedeem';
import { ToolCard } from './ToolCard';

export interface ScoreDeductionProps {
  store: SaleEditorStore;
  onClose: () => void;
}

/** Lets as many points pay as are typed, in whole steps of the shop's rule. */
export function ScoreDeductionBaseView({ store, onClose }: ScoreDeductionProps) {
  const { redeem, ...typed } = useScoreRedeem(store);
  const { scorePayment } = store;
  const { allScore } = scorePayment.scoreDeductionItem ?? {};
  return (
    <ToolCard
      title={t('scoreDeduction')}
      subtitle={`${t('scoreOfCustomer')}${figureText(allScore)}  ${lackText(scorePayment)}`.trim()}
      onClose={onClose}
    >
      <ScoreRedeemFields {...typed} />
      <ConfirmButton
        text={t('confirm')}
        onPress={() => {
          if (!redeem()) return;
          onClose();
        }}
      />
    </ToolCard>
  );
}
