import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  title: string;
  value: number;
  isPercent: boolean;
  onChange: (value: number) => void;
}

/** An amount without decimals, or a percentage. */
export function WholeNumberField({ title, value, isPercent, onChange }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [typed, setTyped] = useState<string>();

  function change(text: string) {
    setTyped(text);
    onChange(Number(text));
  }

  return (
    <NumberInput
      style={[styles.field, isPercent && styles.percent]}
      accessibilityLabel={title}
      keyboardType="number-pad"
      maxLength={isPercent ? 3 : 8}
      placeholder={t('pleaseInput')}
      placeholderTextColor={colors.qk_quaternaryInfoColor}
      value={typed ?? (value ? String(value) : '')}
      onChangeText={change}
      onBlur={() => setTyped(undefined)}
    />
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    field: {
      ...texts(theme).amount,
      ...plainField,
      width: 100,
      height: 40,
      textAlign: 'right',
    },
    percent: { width: 56 },
  });
}
