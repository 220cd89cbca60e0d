import { StyleSheet, Text, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { NumberField } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/i18n';
import { ReplenishmentType, type SmartTagRule } from './smartTagRule';

const WAYS: [type: ReplenishmentType, name: TextKey, note: TextKey][] = [
  [ReplenishmentType.ByPlannedSales, 'byPlannedSales', 'byPlannedSalesNote'],
  [ReplenishmentType.BySkuWarning, 'bySkuWarning', 'bySkuWarningNote'],
];

type Rule = Pick<SmartTagRule, 'planDays' | 'replenishmentRule'>;

interface Props {
  rule: Rule;
  canEdit: boolean;
  /** Throws where a number can't be. */
  onChange: (part: Partial<Rule>) => void;
}

/** How it is worked out what to order next. */
export function ReplenishmentSpuRuleView({ rule, canEdit, onChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { planDays, replenishmentRule } = rule;
  return WAYS.map(([type, name, note]) => (
    <View key={type} style={styles.way}>
      <CheckBoxText
        text={t(name)}
        value={replenishmentRule.type === type}
        onValueChange={() => {
          if (canEdit) onChange({ replenishmentRule: { type } });
        }}
      />
      <Text style={styles.note}>{t(note, { days: planDays })}</Text>
      {type === ReplenishmentType.ByPlannedSales ? (
        <View style={styles.days}>
          <Text style={styles.text}>{t('planDays')}</Text>
          <NumberField
            title={t('planDays')}
            style={styles.field}
            value={planDays}
            editable={canEdit}
            onlyIntger
            onChange={(days) => onChange({ planDays: days })}
          />
          <Text style={styles.text}>{t('dayUnit')}</Text>
        </View>
      ) : null}
    </View>
  ));
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    way: {
      paddingHorizontal: 16,
      paddingBottom: 10,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: text.body,
    field: { width: 65 },
    note: { ...text.note, paddingLeft: 26 },
    days: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingLeft: 26, paddingTop: 8 },
  });
}
