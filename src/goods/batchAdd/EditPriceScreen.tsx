/*
 * Holds two sheets that work on the same store of new goods. The first edits the prices of one
 * goods, writing each field to the store under its price key, and can let a calculator panel fill
 * several of them from the purchase price. The second edits one profit rate for each price type
 * and hands it to the store's prices. Neither sheet keeps values of its own: both are observers
 * and show again what the store holds.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Toast } from '../../components/popup/Toast';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { checkProfitRate } from '../batch/GoodsBatchChangePriceStore';
import { priceField } from '../editor/GoodsDetail';
import type { PriceType } from '../prices/PriceTypeStore';
import { calcProfitRateByPrices } from '../prices/profitPrice';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';
import { BottomSheetPage } from './BottomSheetPage';
import { PriceCalculatorPanel } from './PriceCalculatorPanel';

interface Params {
  store: BatchAddGoodsStore;
  uniqueID: string;
}

/**
 * One key serves as the React key of a row, as the property name in the store and as the target of
 * the calculator, so all three have to come from here.
 */
const keyOf = ({ codeValue }: PriceType) => priceField(codeValue);

/** The prices of one new goods. */
export const EditPriceScreen = observer(function EditPriceScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store, uniqueID } = route.params;
  const { prices } = store;

  // The mark is cleared on opening and once more on leaving, because prices may change while the
  // sheet is open and would otherwise be announced after the user has seen them.
  useEffect(() => {
    // Seen, a change of the prices is no news any more.
    const note = () => store.delProps('priceHasUpdate', uniqueID);
    note();
    return note;
  }, [store, uniqueID]);

  // The purchase price is the item whose code value is 0 or missing. It is put before the other
  // prices, and is left out when the user may not see it or when the price types aren't loaded.
  const purchase = prices.seesPurchasePrice
    ? (stores.priceTypeStore.priceItems ?? []).filter(({ codeValue }) => !codeValue)
    : [];
  // A missing, empty or unreadable purchase price becomes 0, and with 0 neither the rates nor the
  // calculator appear, as a profit rate needs a cost to start from.
  const cost = Number(store.valueOf(uniqueID, 'purPrice')) || 0;
  // Both the fields and the calculator panel write through this, so a rejected change ends in a
  // toast whichever of them made it.
  const set = (propKey: string, value: string | number) =>
    store
      .setProps(propKey, { propKey, value, showValue: value, uniqueID })
      .catch((error) => Toast.show(error.message));
  return (
    <BottomSheetPage title={t('editPrice')} navigation={navigation}>
      {[...purchase, ...prices.availablePriceItems].map((item) => {
        const propKey = keyOf(item);
        const value = store.valueOf(uniqueID, propKey) as number | string | undefined;
        // The purchase price gets no rate against itself. The title below also asks for a value
        // other than 0, so an empty row shows no rate.
        const showsRate = prices.enablePriceCalculator && cost > 0 && propKey !== 'purPrice';
        // An empty text and '0' pass the check, while '-1' or 'abc' get the message. What is being
        // typed is only noted in the store; the finished text goes through set.
        return (
          <FormEditorCell
            key={propKey}
            type="num"
            needRound
            title={item.codeName}
            extraTitle={
              showsRate && value && Number(value)
                ? `${t('profitRate')} ${percentText(calcProfitRateByPrices(cost, value))}`
                : undefined
            }
            placeholder={t('pleaseInput')}
            value={value}
            onValueChangeCheck={(text) =>
              text && !(NumberUtl.isNumber(text) && Number(text) >= 0) ? t('naturalNumber') : null
            }
            onType={(text) => store.noteTyped(propKey, text, uniqueID)}
            onValueChange={(text) => set(propKey, text)}
          />
        );
      })}
      {prices.enablePriceCalculator && prices.seesPurchasePrice && cost > 0 ? (
        <PriceCalculatorPanel
          targetPrices={prices.availablePriceItems.map((item) => ({
            label: item.codeName,
            key: keyOf(item),
          }))}
          priceFor={(rate) => prices.rated(uniqueID, rate)}
          onApplyPrice={set}
        />
      ) : null}
    </BottomSheetPage>
  );
});

/** Profit rates by which all goods of the batch get their prices. */
export const EditPriceCalculatorScreen = observer(function EditPriceCalculatorScreen({
  navigation,
  route,
}: ScreenProps<Pick<Params, 'store'>>) {
  const { store } = route.params;
  return (
    <BottomSheetPage title={t('commonProfitRates')} navigation={navigation}>
      {store.prices.availablePriceItems.map((item) => {
        // The rate is kept under the key of the price that it belongs to, the same key that the
        // price sheet uses.
        const propKey = keyOf(item);
        return (
          <FormEditorCell
            key={propKey}
            type="num"
            title={spaced(item.codeName, t('profitRate'))}
            placeholder={t('pleaseInput')}
            valSubfix=" %"
            value={store.commonProfit.get(propKey)?.profitPersent}
            onValueChangeCheck={checkProfitRate}
            onValueChange={(text) => {
              // The store gets a number and not the text, so an empty text would arrive as 0.
              store.prices.setCommonProfit(propKey, Number(text));
            }}
          />
        );
      })}
    </BottomSheetPage>
  );
});
