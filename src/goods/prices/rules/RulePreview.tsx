import { useState } from 'react';
import { Toast } from '../../../components/popup/Toast';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { PriceRule } from './PriceRule';
import { PriceRulePreviewCard } from './PriceRulePreviewCard';
import { RecommendedRatioSheet } from './RecommendedRatioSheet';

interface Props {
  rule: PriceRule;
  /** A recommended ratio was chosen, in percent. */
  onAdopt: (ratio: number) => void;
}

/** Below a rule that is edited: what it makes of a price, and what others take. */
export function RulePreview({ rule, onAdopt }: Props) {
  const [trialPurchasePrice, setTrialPurchasePrice] = useState('');

  const recommend = () =>
    RecommendedRatioSheet.show({
      async onApply({ ratio }) {
        await RecommendedRatioSheet.hide();
        onAdopt(ratio);
        Toast.show(t('adoptedRecommendedRatioToast', { ratio }));
      },
    });

  return (
    <PriceRulePreviewCard
      rule={rule}
      trialPurchasePrice={trialPurchasePrice}
      priceScale={stores.commonStore.priceScale}
      onTrialPurchasePriceChange={setTrialPurchasePrice}
      onPressRecommendedRatio={recommend}
    />
  );
}
