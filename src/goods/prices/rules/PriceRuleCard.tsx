import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { describeRule } from './describeRule';
import { getShopNamesDisplayText, type PriceRule } from './PriceRule';

interface Props {
  item: PriceRule;
  index: number;
  handleDelete: (ruleId: string) => void;
  handlePressEdit: (item: PriceRule, index: number) => void;
}

/** A rule in words, the shops that it is for, and what can be done with it. */
export const PriceRuleCard = observer(function PriceRuleCard(props: Props) {
  const { item, index, handleDelete, handlePressEdit } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <Text style={styles.title}>{describeRule(item)}</Text>
      <Text style={styles.shops} numberOfLines={2}>
        {`${t('applicableStores')}: ${getShopNamesDisplayText(item.shopIds)}`}
      </Text>
      <View style={styles.buttons}>
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          onPress={() => handleDelete(item.ruleId)}
        >
          <Text style={styles.delete}>{t('delete')}</Text>
        </Touchable>
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          onPress={() => handlePressEdit(item, index)}
        >
          <Text style={styles.edit}>{t('edit')}</Text>
        </Touchable>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginTop: 10,
      marginHorizontal: 12,
      padding: 14,
      gap: 8,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.value,
    shops: text.note,
    buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: 28 },
    delete: { ...text.body, color: colors.qk_redColor },
    edit: { ...text.body, color: colors.qk_primaryColor },
  });
}
