import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormScroll } from '../../components/form/FormScroll';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { PriceIntegerMethod } from '../../goods/prices/PriceIntegerMethod';
import type { PriceRates } from '../../goods/prices/PriceRates';
import { factorOf, PriceRatioSection } from '../../goods/prices/PriceRatioSection';
import { RoundingRuleSection } from '../../goods/prices/RoundingRuleSection';
import { ratesText } from '../../goods/prices/ratesText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { SupplierPageConfig } from './SupplierPageConfig';

/** How the prices of goods follow from what they cost at this supplier's. */
export const ProviderPriceRateEditScreen = observer(function ProviderPriceRateEditScreen(
  props: ScreenProps<{ config: SupplierPageConfig }>,
) {
  const { navigation, route } = props;
  const row = route.params.config.getItemForKey('calcPriceConfig');
  const [before] = useState(() => ({
    mantissa: '',
    priceIntegerMethod: PriceIntegerMethod.Round,
    ...(row?.paramValue as PriceRates | undefined),
  }));
  const [rate, setRate] = useState<PriceRates & { priceIntegerMethod: PriceIntegerMethod }>(before);
  const change = (fields: PriceRates) => setRate((now) => ({ ...now, ...fields }));
  const former = new Map(Object.entries(before));
  const isConfirmed = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () =>
      !isConfirmed.current &&
      Object.entries(rate).some(([name, value]) => (value || 0) !== (former.get(name) || 0)),
  });

  function confirm() {
    const { priceIntegerMethod, mantissa } = rate;
    const hasDigit = mantissa !== undefined && mantissa !== '';
    if (priceIntegerMethod === PriceIntegerMethod.Custom && !hasDigit) {
      Toast.show(t('notSetMantissa'));
      return;
    }
    isConfirmed.current = true;
    row?.set(ratesText(rate), rate);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('priceCalScale')}
        navigationRightItem={t('confirm')}
        onRightClickHandler={confirm}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <PriceRatioSection
            priceRate={rate}
            availablePriceList={stores.priceTypeStore.availablePriceList}
            onRatioChange={(key, percent) => change({ [key]: factorOf(percent) })}
          />
          <RoundingRuleSection
            integerMethod={rate.priceIntegerMethod}
            onMethodChange={(priceIntegerMethod) => change({ priceIntegerMethod })}
            priceRate={rate}
            onCustomPriceChange={(mantissa) => change({ mantissa })}
          />
        </FormScroll>
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});
