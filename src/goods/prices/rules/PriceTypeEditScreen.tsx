import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { NewbieTaskManager } from '../../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { stores } from '../../../core/stores';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { RoundingRuleSection } from '../RoundingRuleSection';
import { AccountingRuleEditView } from './AccountingRuleEditView';
import { PriceRulePreviewCard } from './PriceRulePreviewCard';
import { PriceTypeEditStore } from './PriceTypeEditStore';
import { PriceTypeHead } from './PriceTypeHead';
import { openPriceType, PriceTypePage } from './PriceTypePage';
import { RecommendedRatioSheet } from './RecommendedRatioSheet';

/** Edits a price type with one rule, in a business with one shop. */
export const PriceTypeEditScreen = observer(function PriceTypeEditScreen(props: ScreenProps) {
  const [store] = useState(() => openPriceType((record) => new PriceTypeEditStore(record)));
  return (
    <PriceTypePage {...props} store={store}>
      {store ? (
        <PriceTypeHead store={store} onAutoCountChange={(isOn) => store.setAutoCount(isOn)} />
      ) : null}
      {store?.autoCountSalesPrice ? <Rule store={store} /> : null}
    </PriceTypePage>
  );
});

const tellRatioIsSet = () => NewbieTaskManager.shared().report('setSalesPriceRatioAutoCalc');

const Rule = observer(function Rule({ store }: { store: PriceTypeEditStore }) {
  const [trialPurchasePrice, setTrialPurchasePrice] = useState('');

  function changeRatio(ratio: number) {
    if (store.setRatio(ratio ? String(ratio) : '') && ratio) tellRatioIsSet();
  }

  const showRecommendedRatioSheet = () =>
    RecommendedRatioSheet.show({
      async onApply(item) {
        await RecommendedRatioSheet.hide();
        store.adopt(item);
        tellRatioIsSet();
      },
    });

  return (
    <>
      <NewbieTaskWrapper taskStepKey="setSalesPriceRatioAutoCalc" autoDone={false}>
        <AccountingRuleEditView
          srcPriceType={store.srcPriceType}
          ratio={Number(store.ratioInPercent) || undefined}
          amount={store.fixedNum}
          onSourceChange={(source) => store.setSource(source)}
          onRatioChange={changeRatio}
          onAmountChange={(amount) => store.setFixedNum(amount)}
        />
      </NewbieTaskWrapper>
      <RoundingRuleSection
        integerMethod={store.priceIntegerMethod}
        onMethodChange={(method) => store.setMethod(method)}
        priceRate={{ mantissa: store.mantissa }}
        onCustomPriceChange={(mantissa) => store.setMantissa(mantissa)}
      />
      <PriceRulePreviewCard
        rule={store.previewRule}
        trialPurchasePrice={trialPurchasePrice}
        priceScale={stores.commonStore.priceScale}
        onTrialPurchasePriceChange={setTrialPurchasePrice}
        onPressRecommendedRatio={showRecommendedRatioSheet}
      />
    </>
  );
});
