import { StyleSheet, Text, View } from 'react-native';
import { LabelledSwitch } from '../../../components/form/LabelledSwitch';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';

interface Props {
  title: string;
  /** What it pays of this bill when it is on. */
  money: number;
  enable: boolean;
  onToggle: (isOn: boolean) => void;
}

/** Lets one kind of the customer's money pay as much as the shop's rule allows. */
export function StoredDeductionSwitch({ title, money, enable, onToggle }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <LabelledSwitch
        style={styles.words}
        accessibilityLabel={title}
        value={enable}
        onValueChange={onToggle}
      >
        <Text style={styles.title}>
          {`${title}  `}
          <Text style={styles.valid}>
            {t('valid')}
            <Text style={styles.money}>{moneyText(money)}</Text>
          </Text>
        </Text>
      </LabelledSwitch>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    words: { flexShrink: 1 },
    title: { ...text.body, flexShrink: 1, color: colors.qk_primaryInfoColor },
    valid: text.caption,
    money: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
