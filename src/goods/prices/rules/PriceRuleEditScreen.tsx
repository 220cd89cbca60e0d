import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { FormFooter } from '../../../components/form/FormFooter';
import { FormScroll } from '../../../components/form/FormScroll';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { RoundingRuleSection } from '../RoundingRuleSection';
import { AccountingRuleEditView } from './AccountingRuleEditView';
import { methodOf, modeOf } from './PrecisionMode';
import { getShopNamesDisplayText, mantissaOf, type PriceRule } from './PriceRule';
import { PriceRuleEditStore } from './PriceRuleEditStore';
import { RulePreview } from './RulePreview';

interface Params {
  rule: PriceRule;
  onSave: (rule: PriceRule) => void;
}

/** Edits one rule of a price type. */
export const PriceRuleEditScreen = observer(function PriceRuleEditScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { rule: original, onSave } = route.params;
  const [store] = useState(() => new PriceRuleEditStore(original));
  const { rule } = store;
  const updateRule = (fields: Partial<PriceRule>) => store.updateRule(fields);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  function handleSave() {
    endEditing();
    if (store.fault) {
      Toast.show(store.fault);
      return;
    }
    try {
      store.keep(onSave);
      navigation.goBack();
    } catch (error) {
      AppAlert.alert(t('hint'), `${t('saveFail')}: ${(error as Error).message}`);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('editPriceRule')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            readOnly
            title={t('applicableStores')}
            value={getShopNamesDisplayText(rule.shopIds)}
          />
          <AccountingRuleEditView
            srcPriceType={rule.srcPriceType}
            ratio={Number(rule.discount)}
            amount={rule.fixedNum}
            onSourceChange={(srcPriceType) => updateRule({ srcPriceType })}
            onRatioChange={(discount) => updateRule({ discount })}
            onAmountChange={(fixedNum) => updateRule({ fixedNum })}
          />
          <RoundingRuleSection
            integerMethod={methodOf(rule.precisionMode)}
            onMethodChange={(method) => updateRule({ precisionMode: modeOf(method) })}
            priceRate={{ mantissa: String(rule.mantissa ?? '') }}
            onCustomPriceChange={(digit) => updateRule({ mantissa: mantissaOf(digit) })}
          />
          <RulePreview rule={rule} onAdopt={(discount) => updateRule({ discount })} />
        </FormScroll>
        <FormFooter text={t('confirm')} onClick={handleSave} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});
