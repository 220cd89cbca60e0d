import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { isDiscountMeant } from '../../../components/form/isDiscountMeant';
import { NumberField } from '../../../components/form/NumberField';
import { IconFont } from '../../../components/icons/IconFont';
import { DropdownMenu } from '../../../components/popup/DropdownMenu';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { discountText } from '../../../core/texts/discountText';
import { t } from '../../../core/texts/i18n';
import { bracketed } from '../../../core/texts/punctuation';
import { ratioFault } from '../ratioFault';
import { getPriceTypeLabel, sourcePrices } from './PriceRule';

interface Props {
  srcPriceType: number | string;
  /** In percent. */
  ratio?: number;
  amount: number;
  onSourceChange: (key: string) => void;
  onRatioChange: (ratio: number) => void;
  onAmountChange: (amount: number) => void;
}

/** The rule in one line: which price, times how many percent, plus how much. */
export const AccountingRuleEditView = observer(function AccountingRuleEditView(props: Props) {
  const { srcPriceType, ratio, amount } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);

  /** With 0 the price is the amount alone. */
  async function changeRatio(typed: number) {
    const fault = ratioFault(typed);
    if (fault) throw new Error(fault);
    if (typed && !(await isDiscountMeant(typed, ratio))) throw new Error(t('discountUnchanged'));
    props.onRatioChange(typed);
  }

  return (
    <View style={styles.block}>
      <Text style={styles.title}>{t('priceRule')}</Text>
      <View style={styles.frame}>
        <DropdownMenu items={sourcePrices()} onSelectItem={({ key }) => props.onSourceChange(key)}>
          <View style={styles.source}>
            <Text style={styles.sourceText} numberOfLines={1}>
              {getPriceTypeLabel(srcPriceType)}
            </Text>
            <IconFont name="ic_arrow_10_down" size={9} color={colors.qk_tertiaryInfoColor} />
          </View>
        </DropdownMenu>
        <Text style={styles.sign}>×</Text>
        <RuleEditItem
          title={t('ratioInPercent')}
          unit={ratio && ratio < 100 ? `% ${bracketed(discountText(ratio / 100)).trim()}` : '%'}
          value={ratio}
          onValueChange={changeRatio}
        />
        <Text style={styles.sign}>+</Text>
        <RuleEditItem
          title={t('amountAdded')}
          unit={stores.commonStore.curMoneyUnit}
          value={amount}
          isMoney
          negativeEnable
          onValueChange={props.onAmountChange}
        />
      </View>
    </View>
  );
});

interface ItemProps {
  title: string;
  /** Stands behind the number. */
  unit: string;
  value?: number;
  isMoney?: boolean;
  negativeEnable?: boolean;
  onValueChange: (value: number) => void;
}

function RuleEditItem({ title, unit, onValueChange, ...field }: ItemProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.item}>
      <NumberField
        style={styles.field}
        title={title}
        {...field}
        unit={unit}
        emptyToZero
        onChange={onValueChange}
      />
      <Text style={styles.unit}>{unit}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    block: {
      minHeight: 130,
      justifyContent: 'center',
      gap: 12,
      marginTop: 1,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.value,
    frame: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 12,
      paddingVertical: 10,
      borderWidth: StyleSheet.hairlineWidth,
      borderRadius: 6,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    source: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 32, maxWidth: 110 },
    sourceText: { ...text.body, flexShrink: 1 },
    sign: text.note,
    item: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 4 },
    field: { flex: 1, minWidth: 30 },
    unit: text.note,
  });
}
