import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import type { PriceRates } from '../prices/PriceRates';
import { factorOf, PriceRatioSection } from '../prices/PriceRatioSection';
import { RoundingRuleSection } from '../prices/RoundingRuleSection';

interface Params {
  ratioConfig?: PriceRates;
  onSave: (config: PriceRates) => void;
}

/** How the prices of a class's goods follow from the purchase price. */
export const EditClassPriceRatioScreen = observer(function EditClassPriceRatioScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { ratioConfig, onSave } = route.params;
  const { priceTypeStore } = stores;
  const [config, setConfig] = useState({
    mantissa: '',
    priceIntegerMethod: PriceIntegerMethod.Round,
    ...ratioConfig,
  });
  // The last field is taken over by the very tap that confirms.
  const current = useRef(config);
  const opened = useRef(config);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => current.current !== opened.current,
  });

  useEffect(() => {
    if (!priceTypeStore.availablePriceList.length) priceTypeStore.getPriceItems().catch(showError);
  }, []);

  function change(fields: PriceRates) {
    current.current = { ...current.current, ...fields };
    setConfig(current.current);
  }

  function confirm() {
    const { priceIntegerMethod, mantissa } = current.current;
    if (priceIntegerMethod === PriceIntegerMethod.Custom && mantissa === '') {
      Toast.show(t('notSetMantissa'));
      return;
    }
    opened.current = current.current;
    onSave(current.current);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('priceCalScale')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <PriceRatioSection
            priceRate={config}
            availablePriceList={priceTypeStore.availablePriceList}
            onRatioChange={(key, percent) => change({ [key]: factorOf(percent) })}
          />
          <RoundingRuleSection
            integerMethod={config.priceIntegerMethod}
            onMethodChange={(priceIntegerMethod) => change({ priceIntegerMethod })}
            priceRate={config}
            onCustomPriceChange={(mantissa) => change({ mantissa })}
          />
        </FormScroll>
        <FormFooter text={t('confirm')} onClick={confirm} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});
