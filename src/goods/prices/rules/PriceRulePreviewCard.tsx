import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { NumberInput } from '../../../components/form/NumberInput';
import { plainField } from '../../../components/form/plainField';
import { Touchable } from '../../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { getPriceTypeLabel, type PriceRule } from './PriceRule';
import {
  calculatePriceRulePreview,
  EMPTY_PREVIEW_TEXT,
  isValidTrialPurchasePriceInput,
} from './priceRulePreview';

interface Props {
  rule: PriceRule;
  trialPurchasePrice: string;
  priceScale: number;
  onTrialPurchasePriceChange: (text: string) => void;
  onPressRecommendedRatio: () => void;
}

/** Shows what a rule makes of a purchase price that is typed to try it. */
export const PriceRulePreviewCard = observer(function PriceRulePreviewCard(props: Props) {
  const { rule, trialPurchasePrice, priceScale, onTrialPurchasePriceChange } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { curMoneyUnit } = stores.commonStore;
  const preview = calculatePriceRulePreview({ rule, trialPurchasePrice, priceScale });
  const { previewPriceText, marginRateText } = preview;
  const isFromCost = !Number(rule.srcPriceType);
  const source = isFromCost ? t('trialPurchasePrice') : getPriceTypeLabel(rule.srcPriceType);
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <Text style={styles.title}>{t('priceRulePreview')}</Text>
        <Touchable hitSlop={8} accessibilityRole="button" onPress={props.onPressRecommendedRatio}>
          <Text style={styles.link}>{`${t('recommendedRatioByShopType')} >`}</Text>
        </Touchable>
      </View>
      <View style={styles.line}>
        <Text style={styles.label}>{source}</Text>
        <View style={styles.trial}>
          <NumberInput
            style={styles.input}
            accessibilityLabel={source}
            value={trialPurchasePrice}
            isWhole={!priceScale}
            placeholder={t('inputMoney')}
            placeholderTextColor={colors.qk_quaternaryInfoColor}
            selectionColor={colors.qk_primaryColor}
            onFocus={() => trialPurchasePrice && onTrialPurchasePriceChange('')}
            onChangeText={(text) => {
              if (isValidTrialPurchasePriceInput(text, priceScale)) {
                onTrialPurchasePriceChange(text);
              }
            }}
          />
          <Text style={styles.label}>{curMoneyUnit}</Text>
        </View>
      </View>
      <View style={styles.results}>
        <View style={styles.half}>
          <Text style={styles.label}>{t('previewSalePrice')}</Text>
          <Text style={styles.price}>
            {previewPriceText}
            {previewPriceText === EMPTY_PREVIEW_TEXT ? '' : curMoneyUnit}
          </Text>
        </View>
        <View style={[styles.half, styles.second]}>
          <Text style={styles.label}>{t('realMarginRate')}</Text>
          <Text style={[styles.price, styles.margin]}>{marginRateText}</Text>
        </View>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      margin: 12,
      padding: 14,
      gap: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
    title: text.heading,
    link: text.link,
    label: text.note,
    trial: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    input: { ...text.body, ...plainField, minWidth: 120, height: 36, textAlign: 'right' },
    results: {
      flexDirection: 'row',
      paddingTop: 12,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    half: { flex: 1, alignItems: 'center', gap: 6 },
    second: {
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
    price: text.amount,
    margin: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
