import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { divide, times } from '../../core/numbers/DecimalMath';
import { percentText, shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { ratioFault } from '../prices/ratioFault';
import { EditRegion } from './EditRegion';

interface Props {
  priceTypeName: string;
  localPriceList: readonly { codeValue: number; codeName: string }[];
  /** 1 for the same price. */
  percent: number;
  plus: number;
  onPriceTypeChange: (codeValue: number | string) => void;
  onPercentChange: (factor: number) => void;
  onPlusChanged: (amount: number) => void;
  plusAllowNegative?: boolean;
}

/** A mall price as a sum: a price of the shop, times a factor, plus an amount. */
export function MallPriceRuleEditItem(props: Props) {
  const { priceTypeName, localPriceList, percent, plus, plusAllowNegative = true } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const percentage = times(percent, 100);
  return (
    <View style={styles.row}>
      <EditRegion
        type="choice"
        style={styles.wide}
        optionTitle={t('priceSel')}
        showValue={priceTypeName}
        options={localPriceList.map(({ codeValue, codeName }) => ({
          key: codeValue,
          title: codeName,
        }))}
        onValueChange={props.onPriceTypeChange}
      />
      <Text style={styles.sign}>x</Text>
      <EditRegion
        type="num"
        style={styles.region}
        optionTitle={t('changePriIncRatio')}
        showValue={percentText(percentage)}
        defaultValue={String(percentage)}
        findFault={ratioFault}
        onValueChange={(entered) => props.onPercentChange(divide(entered, 100))}
      />
      <Text style={styles.sign}>+</Text>
      <EditRegion
        type="num"
        style={styles.region}
        optionTitle={t('changePriIncPrice')}
        showValue={shortFigure(plus)}
        defaultValue={String(plus)}
        allowNegative={plusAllowNegative}
        onValueChange={(entered) => props.onPlusChanged(Number(entered))}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    wide: { flex: 2 },
    region: { flex: 1 },
    sign: texts(theme).note,
  });
}
