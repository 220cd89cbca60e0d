import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { percentText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import { checkProfitRate } from '../../../goods/batch/GoodsBatchChangePriceStore';
import { BottomSheetPage } from '../../../goods/batchAdd/BottomSheetPage';
import { PriceCalculatorPanel } from '../../../goods/batchAdd/PriceCalculatorPanel';
import { calcProfitRateByPrices } from '../../../goods/prices/profitPrice';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from '../ScanStorageStoreV2';
import type { ScanStyle } from '../ScanStyle';

interface Params {
  store: ScanStorageStoreV2;
  style: ScanStyle;
}

/** For how much one style will be sold. */
export const ScanStorageSalePriceEditor = observer(function ScanStorageSalePriceEditor({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store, style } = route.params;
  const { prices, edits } = store;
  const { purPrice } = style;

  useEffect(() => {
    // Seen, a change of the prices is no news any more. A look at others is no work.
    const note = () => {
      if (style.edit.priceHasUpdate) edits.updateCustomEdit(style.id, { priceHasUpdate: false });
    };
    note();
    return note;
  }, [edits, style]);

  const hasCalculator = prices.hasCalculator && purPrice > 0;
  const now = prices.pricesOf(style);
  const save = (key: string, price: string | number) =>
    prices.savePrices(style, { [key]: Number(price) || 0 });
  return (
    <BottomSheetPage title={t('editPrice')} navigation={navigation}>
      {prices.availablePriceItems.map(({ codeValue, codeName }) => {
        const key = `stdprice${codeValue}`;
        const price = now[key];
        return (
          <FormEditorCell
            key={key}
            type="num"
            title={codeName}
            extraTitle={
              hasCalculator && price
                ? `${t('profitRate')} ${percentText(calcProfitRateByPrices(purPrice, price))}`
                : undefined
            }
            placeholder={t('pleaseInput')}
            value={price}
            onValueChangeCheck={(text) =>
              text && !(NumberUtl.isNumber(text) && Number(text) >= 0) ? t('naturalNumber') : null
            }
            onValueChange={(text) => save(key, text)}
          />
        );
      })}
      {hasCalculator ? (
        <PriceCalculatorPanel
          targetPrices={prices.availablePriceItems.map(({ codeValue, codeName }) => ({
            label: codeName,
            key: `stdprice${codeValue}`,
          }))}
          priceFor={(rate) => prices.rated(purPrice, rate)}
          onApplyPrice={save}
        />
      ) : null}
    </BottomSheetPage>
  );
});

/** Profit rates by which all goods of the bill get their prices. */
export const ScanStoragePriceCalcScreen = observer(function ScanStoragePriceCalcScreen({
  navigation,
  route,
}: ScreenProps<Pick<Params, 'store'>>) {
  const { prices, commonProfit } = route.params.store;
  return (
    <BottomSheetPage title={t('commonProfitRates')} navigation={navigation}>
      {prices.availablePriceItems.map(({ codeValue, codeName }) => {
        const key = `stdprice${codeValue}`;
        return (
          <FormEditorCell
            key={key}
            type="num"
            title={spaced(codeName, t('profitRate'))}
            placeholder={t('pleaseInput')}
            valSubfix=" %"
            value={commonProfit.get(key)?.profitPersent}
            onValueChangeCheck={checkProfitRate}
            onValueChange={(text) => prices.setCommonProfit(key, Number(text) || 0)}
          />
        );
      })}
    </BottomSheetPage>
  );
});
