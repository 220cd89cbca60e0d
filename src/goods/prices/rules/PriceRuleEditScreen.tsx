import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../../components/form/keyboardOffset';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { RoundingRuleSection } from '../RoundingRuleSection';
import { AccountingRuleEditView } from './AccountingRuleEditView';
import { methodOf, modeOf, PrecisionMode } from './PrecisionMode';
import {
  getShopNamesDisplayText,
  handleShopIdsSelection,
  mantissaOf,
  type PriceRule,
  type ShopChoice,
} from './PriceRule';
import { isValidMantissa } from './priceRulePreview';

interface Params {
  rule: PriceRule;
  /** The shops of the other rules. */
  takenShops?: 'all' | number[];
  onSave: (rule: PriceRule) => void;
}

/** Why a rule can't be kept as it stands. */
export function faultOf({ shopIds, precisionMode, mantissa }: PriceRule) {
  if (!shopIds?.length) return t('pleaseSelShop');
  const lacksDigit = precisionMode === PrecisionMode.Mantissa && !isValidMantissa(mantissa);
  return lacksDigit ? t('notSetMantissa') : undefined;
}

/** Edits one rule of a price type. */
export const PriceRuleEditScreen = observer(function PriceRuleEditScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { rule: original, takenShops, onSave } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [rule, setRule] = useState(original);
  const [isSaved] = useState(() => ({ current: false }));
  const updateRule = (fields: Partial<PriceRule>) => setRule((now) => ({ ...now, ...fields }));
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => rule !== original && !isSaved.current,
  });

  const chooseShops = () =>
    navigation.navigate('ShopSelectScreen', {
      ...{ shopIds: rule.shopIds, takenShops },
      onConfirm: (choice: ShopChoice) => updateRule({ shopIds: handleShopIdsSelection(choice) }),
    });

  function handleSave() {
    endEditing();
    const fault = faultOf(rule);
    if (fault) {
      Toast.show(fault);
      return;
    }
    try {
      onSave(rule);
      isSaved.current = true;
      navigation.goBack();
    } catch (error) {
      AppAlert.alert(t('hint'), `${t('saveFail')}: ${(error as Error).message}`);
    }
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('editPriceRule')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView style={styles.page}>
        <KeyboardAwareScrollView
          bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
          keyboardShouldPersistTaps="handled"
        >
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            required
            title={t('applicableStores')}
            value={rule.shopIds?.length ? getShopNamesDisplayText(rule.shopIds) : ''}
            placeholder={t('pleaseSelect')}
            onPress={chooseShops}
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
        </KeyboardAwareScrollView>
        <ConfirmButton style={styles.save} text={t('confirm')} onClick={handleSave} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    save: { margin: 16 },
  });
}
