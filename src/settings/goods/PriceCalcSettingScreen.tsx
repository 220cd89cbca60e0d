import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { checkMantissa } from '../../goods/prices/checkMantissa';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { PRICE_SWITCHES, PriceCalcStore } from './PriceCalcStore';

/** Why a text can't be the last digit; nothing for a good one. */
function digitFault(text: string) {
  const { mantissa, refusal } = checkMantissa(text);
  return mantissa === '' ? t(refusal ?? 'inputIntegerOfTenNum') : undefined;
}

export const PriceCalcSettingScreen = observer(function PriceCalcSettingScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PriceCalcStore());
  const { states, mantissa, isSaving } = store;

  function toggleMantissa(isOn: boolean) {
    if (isOn && !mantissa.value) store.toggleMantissa(isOn).catch(showError);
    else saveSetting(() => store.toggleMantissa(isOn));
  }

  return (
    <SettingPage title={t('priceCalculator')} source={store}>
      {() =>
        PRICE_SWITCHES.map(({ key, titleKey }) => (
          <View key={key} style={styles.item}>
            <FormSwitchCell
              title={t(titleKey)}
              value={states[key]}
              readOnly={isSaving}
              onValueChange={(isOn) => saveSetting(() => store.toggle(key, isOn))}
            />
            {key === 'enableProviderModel' ? (
              <Text style={styles.tip}>{t('priceRuleNote')}</Text>
            ) : null}
            {key === 'enablePriceCalc' && states[key] ? (
              <>
                <FormSwitchCell
                  title={t('customMantissa')}
                  hintMessage={t('mantissaCalculatorTip')}
                  value={mantissa.status}
                  readOnly={isSaving}
                  onValueChange={toggleMantissa}
                />
                {mantissa.status ? (
                  <FormEditorCell
                    required
                    clearShouldCheckVal
                    type="num"
                    maxLength={1}
                    title={t('setMantissa')}
                    placeholder={t('inputIntegerOfTenNum')}
                    value={mantissa.value}
                    onValueChangeCheck={digitFault}
                    onValueChange={(text) => {
                      if (text && text !== mantissa.value) saveSetting(() => store.setDigit(text));
                    }}
                  />
                ) : null}
              </>
            ) : null}
            {key === 'enablePriceCalc' ? <CalculatorTips /> : null}
          </View>
        ))
      }
    </SettingPage>
  );
});

/** Where the calculator is found. */
function CalculatorTips() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.tips}>
      <Text style={styles.tipText}>
        {`${t('priceCalcTip1')} `}
        <Text style={styles.marked}>{t('priceCalcTip2')}</Text>
        {` ${t('or')} `}
        <Text style={styles.marked}>{t('priceCalcTip3')}</Text>
      </Text>
      <Text style={[styles.tipText, styles.marked, styles.formula]}>{t('priceCalcTip4')}</Text>
      <Text style={[styles.tipText, styles.marked]}>{t('priceCalcTip5')}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    item: { marginBottom: 10 },
    tip: { ...text.note, padding: 20 },
    tips: { padding: 20 },
    tipText: text.note,
    formula: { marginTop: 10 },
    marked: { fontWeight: '600', color: theme.colors.qk_primaryInfoColor },
  });
}
