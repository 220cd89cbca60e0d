import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { NewbieTaskManager } from '../../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { RoundingRuleSection } from '../RoundingRuleSection';
import { AccountingRuleEditView } from './AccountingRuleEditView';
import { PriceTypeEditStore } from './PriceTypeEditStore';
import { PriceTypeHead } from './PriceTypeHead';
import { openPriceType, PriceTypePage } from './PriceTypePage';
import { RulePreview } from './RulePreview';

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
  function changeRatio(ratio: number) {
    if (store.setRatio(ratio ? String(ratio) : '') && ratio) tellRatioIsSet();
  }

  function adopt(ratio: number) {
    store.adopt(ratio);
    tellRatioIsSet();
  }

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
      <RulePreview rule={store.previewRule} onAdopt={adopt} />
    </>
  );
});
