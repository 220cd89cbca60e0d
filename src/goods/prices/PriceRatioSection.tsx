import { StyleSheet } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { divide, times } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { priceField } from '../editor/GoodsDetail';
import type { PriceRates } from './PriceRates';
import { ratioFault } from './ratioFault';

interface Props {
  priceRate: PriceRates;
  availablePriceList: readonly { codeValue: number; codeName: string }[];
  onRatioChange: (key: string, percent: string) => void;
  /** What the prices are worked out from. */
  basis?: string;
}

/** The factor that a typed percentage stands for; an empty field has none. */
export const factorOf = (percent: string) =>
  Number(percent) > 0 ? divide(Number(percent), 100) : 0;

/** How the prices of goods follow from another one. */
export function PriceRatioSection(props: Props) {
  const { priceRate, availablePriceList, onRatioChange, basis = t('basedOnPurchasePrice') } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <SeparatorLine height={10} transparent />
      <FormEditorCell
        editable={false}
        title={t('priceCalScale')}
        extraTitle={basis}
        extraTitleStyle={styles.basis}
      />
      {availablePriceList.map(({ codeValue, codeName }) => {
        const key = priceField(codeValue);
        const factor = Number(priceRate[key]) || 0;
        return (
          <FormEditorCell
            key={codeValue}
            type="num"
            title={spaced(codeName, t('ratio'))}
            placeholder="%"
            valSubfix="%"
            value={factor ? String(times(factor, 100)) : ''}
            onValueChangeCheck={ratioFault}
            onValueChange={(percent) => onRatioChange(key, percent)}
          />
        );
      })}
    </>
  );
}

function getStyles(theme: Parameters<typeof texts>[0]) {
  return StyleSheet.create({ basis: texts(theme).note });
}
