import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

const MOST = 2 ** 31 - 1;

interface Props {
  title: string;
  value?: number;
  onlyInteger?: boolean;
  onValueChange: (number: number) => void;
}

/** A number above 0 with its name before it. */
export function NumEditItemView({ title, value, onlyInteger, onValueChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);

  function change(typed: number) {
    if (!(typed > 0)) throw new Error(t('inputThanZeroValue'));
    if (typed > MOST) {
      throw new Error(t('pleaseInputCustomNumber', { minNumber: 0, maxNumber: MOST }));
    }
    onValueChange(typed);
  }

  return (
    <View style={styles.row}>
      <Text style={styles.title}>{title}</Text>
      <NumberField {...{ title, value, onlyInteger }} style={styles.field} onChange={change} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    title: { ...texts(theme).note, color: colors.qk_redColor },
    field: { width: 72, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
