import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { RadioList } from '../../components/picker/RadioList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { exampleText } from '../../core/texts/exampleText';
import { type TextKey, t } from '../../core/texts/i18n';
import { checkMantissa } from './checkMantissa';
import { PriceIntegerMethod } from './PriceIntegerMethod';
import type { PriceRates } from './PriceRates';

interface Props {
  integerMethod: PriceIntegerMethod;
  onMethodChange: (method: PriceIntegerMethod) => void;
  priceRate: Pick<PriceRates, 'mantissa'>;
  onCustomPriceChange: (mantissa: string) => void;
}

const METHODS: Record<PriceIntegerMethod, { title: TextKey; tip?: TextKey }> = {
  round: { title: 'round', tip: 'roundTip4' },
  ceil: { title: 'roundUp', tip: 'roundTip2' },
  floor: { title: 'roundDown', tip: 'roundTip3' },
  none: { title: 'notRound' },
  custom: { title: 'customMantissa' },
};

/** How prices that were worked out are rounded. */
export function RoundingRuleSection(props: Props) {
  const { integerMethod, onMethodChange, priceRate, onCustomPriceChange } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <SeparatorLine height={10} transparent />
      <FormEditorCell editable={false} title={t('roundingRule')} />
      <RadioList
        style={styles.options}
        value={integerMethod}
        onValueChanged={(_index, method) => onMethodChange(method as PriceIntegerMethod)}
      >
        {Object.values(PriceIntegerMethod).map((method) => (
          <RoundingMethodOption key={method} method={method} />
        ))}
      </RadioList>
      {integerMethod === PriceIntegerMethod.Custom ? (
        <FormEditorCell
          required
          type="num"
          title={t('setMantissa')}
          hintMessage={t('setMantissaTip')}
          placeholder={t('inputIntegerOfTenNum')}
          value={priceRate.mantissa}
          onValueChange={(text) => {
            const { mantissa, refusal } = checkMantissa(text);
            onCustomPriceChange(mantissa);
            return refusal && { errorMessage: t(refusal), echoValue: '' };
          }}
        />
      ) : null}
    </>
  );
}

export function RoundingMethodOption({ method }: { method: PriceIntegerMethod }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, tip } = METHODS[method];
  return (
    <View style={styles.option}>
      <Text style={styles.title}>{t(title)}</Text>
      {tip ? <Text style={styles.tip}>{exampleText(tip)}</Text> : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    options: {
      marginTop: 1,
      // As far in as the rows around it.
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    option: { minHeight: 46, justifyContent: 'center', paddingVertical: 6 },
    title: texts(theme).value,
    tip: texts(theme).note,
  });
}
