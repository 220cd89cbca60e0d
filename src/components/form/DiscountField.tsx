import { useState } from 'react';
import { Text } from 'react-native';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import {
  belowNothing,
  paidPercent,
  typedUnit,
  unitAndOtherWay,
  writtenPercent,
} from '../../core/texts/writtenDiscount';
import { useTheme } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { isDiscountMeant } from './isDiscountMeant';
import { NumberField, type NumberFieldProps } from './NumberField';

interface Props extends Omit<NumberFieldProps, 'onType'> {
  /** What the discount comes off, to be named where another price stands beside it. */
  price?: number;
  /** Gets each entry, which may wait for an answer or be refused: a page is not saved before. */
  onEntry?: (entry: Promise<unknown>) => unknown;
  /** Hears of each percentage on the way, and of none once editing ends. */
  onType?: (paid?: number) => void;
}

/** A discount to type over, with its unit: `value` and `onChange` have the percentage that is paid. */
export function DiscountField({ value, price, onChange, onEntry, onType, ...props }: Props) {
  const [typed, setTyped] = useState<number>();
  const theme = useTheme();
  const shown = typed === undefined ? (value ?? 100) : Number(paidPercent(typed));
  const unit = typedUnit(typed);

  function type(written?: number) {
    setTyped(written);
    onType?.(written === undefined ? undefined : Number(paidPercent(written)));
  }

  async function take(written: number) {
    const paid = Number(paidPercent(written));
    const fault = belowNothing(paid);
    const isMeant = fault ? false : isDiscountMeant(paid, value);
    const isTaken = isMeant === true || (await isMeant);
    type(undefined);
    if (fault) throw new Error(fault);
    if (!isTaken) throw new Error(t('discountUnchanged'));
    await onChange(paid);
  }

  return (
    <>
      <NumberField
        {...props}
        unit={unit}
        value={value === undefined ? undefined : Number(writtenPercent(value))}
        onType={type}
        onBlur={() => type(undefined)}
        onChange={(written) => {
          const entry = take(written);
          onEntry?.(entry);
          return entry;
        }}
      />
      <Text style={texts(theme).note}>
        {price && shown < 100 && unit === '%'
          ? t('percentOffPrice', { price: moneyText(price) })
          : unitAndOtherWay(unit, shown)}
      </Text>
    </>
  );
}
