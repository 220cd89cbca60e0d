import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { NumberField, type NumberFieldProps } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props
  extends Omit<NumberFieldProps, 'takesSame' | 'beginsEmpty' | 'placeholder' | 'onBlur'> {
  /** Of each colour that gets what is typed. */
  nums: (number | undefined)[];
}

function termsOf(nums: Props['nums'], isTyping: boolean) {
  const [first] = nums;
  const isSame = nums.every((num) => num === first);
  const times = t('colorsTimes', { num: nums.length });
  if (isTyping || (isSame && first === undefined)) return times;
  if (isSame) return `${times} ${first}\u00a0=`;
  // A stock check leaves alone what nobody has counted, and empties what somebody has counted as 0.
  return `${nums.map((num) => num ?? '–').join(' + ')}\u00a0=`;
}

/**
 * Whoever types 8 for two colours sees before the field why it says 16. A number typed over the same one would go
 * unnoticed: such a field is empty meanwhile.
 */
export function SumField({ nums, onType, onClear, emptyToZero, ...props }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isTyping, setTyping] = useState(false);
  const isSum = nums.length > 1;
  return (
    <>
      {isSum ? (
        <Text style={styles.terms} numberOfLines={2}>
          {termsOf(nums, isTyping)}
        </Text>
      ) : null}
      <NumberField
        {...props}
        takesSame={isSum}
        beginsEmpty={isSum}
        placeholder={isSum ? props.value?.toString() : undefined}
        emptyToZero={emptyToZero && !isSum}
        onType={(typed) => {
          setTyping(true);
          onType?.(typed);
        }}
        onClear={() => {
          setTyping(false);
          onClear?.();
        }}
        onBlur={() => setTyping(false)}
      />
    </>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    // Of one width whatever it says: a row that grew would move the next field away from the finger.
    terms: { ...texts(theme).body, width: 80, flexShrink: 1, textAlign: 'right' },
  });
}
