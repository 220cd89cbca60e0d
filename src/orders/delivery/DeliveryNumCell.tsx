import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { showError } from '../../components/popup/showError';
import { stepped } from '../../core/numbers/stepped';
import { t } from '../../core/texts/i18n';

interface Props {
  title: string;
  num?: number;
  unit?: string;
  /** Answers true where the number can't be taken: the old one stays. */
  onValueChanged?: (value: number) => unknown;
  enableNegative?: boolean;
  onlyNegative?: boolean;
}

/** How much of something goes out: typed, or counted up and down. */
export function DeliveryNumCell(props: Props) {
  const { title, num = 0, unit, onValueChanged, onlyNegative = false } = props;
  const enableNegative = props.enableNegative || onlyNegative;

  // A step counts from what was being typed before it, which isn't drawn yet.
  const latest = useRef(num);
  useLayoutEffect(() => {
    latest.current = num;
  });

  async function take(value: number) {
    latest.current = value;
    const isRefused = await onValueChanged?.(value);
    if (isRefused) latest.current = num;
  }

  function type(value: number) {
    if (onlyNegative && value >= 0) throw new Error(t('pleaseEnterNegativeNumber'));
    if (!enableNegative && value < 0) throw new Error(t('please_enter_positive_number'));
    return take(value);
  }

  async function step(by: 1 | -1) {
    const value = stepped(latest.current, by);
    const isAllowed = by > 0 ? !onlyNegative || value <= 0 : enableNegative || value >= 0;
    if (isAllowed) await take(value).catch(showError);
  }

  return (
    <View style={styles.row}>
      {/* The sign can always be typed: without it, -3 would go out as 3. */}
      <NumberField
        title={title}
        value={num}
        unit={unit}
        negativeEnable
        style={styles.field}
        onChange={type}
      />
      <Stepper title={title} onValueChange={step} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  field: { width: 52 },
});
