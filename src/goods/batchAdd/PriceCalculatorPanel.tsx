import { useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { checkProfitRate } from '../batch/GoodsBatchChangePriceStore';

interface Props {
  targetPrices: { label: string; key: string }[];
  /** The price that leaves so many percent of profit. */
  priceFor: (profitPersent: number) => number | undefined;
  onApplyPrice: (propKey: string, price: number) => void;
}

/** Works the sale prices of one goods out of what it cost. */
export function PriceCalculatorPanel({ targetPrices, priceFor, onApplyPrice }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const [rates, setRates] = useState<Record<string, string>>({});

  function apply(key: string, rate: string) {
    setRates({ ...rates, [key]: rate });
    const price = rate ? priceFor(Number(rate)) : undefined;
    if (price !== undefined) onApplyPrice(key, price);
  }

  return (
    <>
      <FormSwitchCell title={t('byProfitRate')} value={isOpen} onValueChange={setIsOpen} />
      {isOpen
        ? targetPrices.map(({ label, key }) => (
            <FormEditorCell
              key={key}
              type="num"
              title={spaced(label, t('profitRate'))}
              placeholder={t('pleaseInput')}
              valSubfix=" %"
              value={rates[key]}
              onValueChangeCheck={checkProfitRate}
              onValueChange={(rate) => apply(key, rate)}
            />
          ))
        : null}
    </>
  );
}
