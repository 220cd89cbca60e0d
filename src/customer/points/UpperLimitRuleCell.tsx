import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { RadioList } from '../../components/picker/RadioList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { EditType, InputItem } from './InputItem';
import { CellType, RuleLimitType } from './ScoreRuleTypes';
import type { RuleRecord } from './ScoreSDeductionEditStore';

interface Choice {
  limit: number;
  title: TextKey;
  field?: 'lowerLimit' | 'rate' | 'upperLimit';
}

const CHOICES: Partial<Record<CellType, Choice[]>> = {
  [CellType.SalesMoneyLimit]: [
    { limit: RuleLimitType.UNLIMITED, title: 'unlimited' },
    { limit: RuleLimitType.RATE, title: 'scoreFromMoney', field: 'lowerLimit' },
  ],
  [CellType.ScoreDeductionLimit]: [
    { limit: RuleLimitType.UNLIMITED, title: 'unlimited' },
    { limit: RuleLimitType.RATE, title: 'scoreUpToRate', field: 'rate' },
    { limit: RuleLimitType.UpperLimit, title: 'scoreUpToMoney', field: 'upperLimit' },
  ],
};

interface Props {
  rule: RuleRecord;
  editable: boolean;
  onChange: (key: string, fields: Partial<RuleRecord>) => void;
}

/** From which sale on points pay, or how much of it at most. */
export const UpperLimitRuleCell = memo(function UpperLimitRuleCell(props: Props) {
  const { rule, editable, onChange } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const choices = CHOICES[rule.type] ?? [];
  const isSales = rule.type === CellType.SalesMoneyLimit;
  // The till heeds the lowest sale whatever kind of limit it is stored as.
  const isFromMoney = isSales && rule.limit !== RuleLimitType.UNLIMITED;
  const current = isFromMoney ? RuleLimitType.RATE : rule.limit;
  const chosen = choices.find(({ limit }) => limit === current) ?? choices[0];
  return (
    <View style={styles.cell}>
      <View style={styles.head}>
        <Text style={styles.title}>{t(isSales ? 'scoreSalesLimit' : 'scorePayLimit')}</Text>
      </View>
      <RadioList
        disable={!editable}
        value={chosen.title}
        onValueChanged={(index) => onChange(rule.key, { limit: choices[index].limit })}
      >
        {choices.map(({ limit, title, field }) => (
          <View key={title} style={styles.choice}>
            <Text style={styles.text}>{t(title)}</Text>
            {field && limit === current ? (
              <InputItem
                title={t(title)}
                type={field === 'rate' ? EditType.rate : EditType.price}
                value={rule[field]}
                editable={editable}
                onChange={(value) => onChange(rule.key, { [field]: value })}
              />
            ) : null}
          </View>
        ))}
      </RadioList>
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    cell: {
      marginTop: 10,
      paddingHorizontal: 16,
      paddingBottom: 8,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    head: { height: 50, flexDirection: 'row', alignItems: 'center' },
    title: text.heading,
    choice: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
    text: text.body,
  });
}
