import { useState } from 'react';
import { StyleSheet, TextInput } from 'react-native';
import { plainField } from '../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { numberEntry } from '../../platform/numberEntry';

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

  /** The point stays while one types: without it, the digits that follow would join the number. */
  function change(text: string) {
    const entry = text.replace(/[^\d.]/g, '').replace(/\..*/, '.');
    setTyped(entry);
    onChange(Number(entry.replace('.', '')));
  }

  return (
    <TextInput
      style={[styles.field, isPercent && styles.percent]}
      accessibilityLabel={title}
      keyboardType="numeric"
      maxLength={isPercent ? 3 : 8}
      placeholder={t('pleaseInput')}
      placeholderTextColor={colors.qk_quatemaryInfoColor}
      value={typed ?? (value ? String(value) : '')}
      onChangeText={change}
      onBlur={() => setTyped(undefined)}
      {...numberEntry()}
    />
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    field: {
      ...texts(theme).value,
      ...plainField,
      width: 100,
      height: 40,
      textAlign: 'right',
      color: theme.colors.qk_primaryColor,
    },
    percent: { width: 56 },
  });
}
