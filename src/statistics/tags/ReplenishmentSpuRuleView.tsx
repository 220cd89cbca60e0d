import { StyleSheet, Text, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { NumberField } from '../../components/form/NumberField';
import { IconFont } from '../../components/icons/IconFont';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import {
  RefillBy,
  type ReplenishmentRule,
  ReplenishmentType,
  type SmartTagRule,
} from './smartTagRule';

const WAYS: [type: ReplenishmentType, name: TextKey, note: TextKey][] = [
  [ReplenishmentType.ByPlannedSales, 'byPlannedSales', 'byPlannedSalesNote'],
  [ReplenishmentType.BySkuWarning, 'bySkuWarning', 'bySkuWarningNote'],
];

const REFILLS: [refillBy: RefillBy, name: TextKey][] = [
  [RefillBy.Upper, 'refillToUpper'],
  [RefillBy.Lower, 'refillToLower'],
  [RefillBy.Num, 'refillSameNum'],
];
const USUAL_NUM = 10;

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
          if (canEdit) onChange({ replenishmentRule: { ...replenishmentRule, type } });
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
            onlyInteger
            onChange={(days) => onChange({ planDays: days })}
          />
          <Text style={styles.text}>{t('dayUnit')}</Text>
        </View>
      ) : (
        <Refill
          rule={replenishmentRule}
          canEdit={canEdit}
          onChange={(part) => onChange({ replenishmentRule: { ...replenishmentRule, ...part } })}
        />
      )}
    </View>
  ));
}

interface RefillProps {
  rule: ReplenishmentRule;
  canEdit: boolean;
  onChange: (part: Partial<ReplenishmentRule>) => void;
}

/** How many pieces are ordered of what is running out. */
function Refill({ rule, canEdit, onChange }: RefillProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { refillBy = RefillBy.Upper, refillNum = USUAL_NUM } = rule;
  const chosen = REFILLS.find(([way]) => way === refillBy)?.[1] ?? 'refillToUpper';
  return (
    <View style={styles.days}>
      <Text style={styles.text}>{t('refillQuantity')}</Text>
      <ModalDropdown
        options={REFILLS.map(([, name]) => t(name))}
        disabled={!canEdit}
        onSelect={(index) => onChange({ refillBy: REFILLS[index][0], refillNum })}
      >
        <View style={styles.choice}>
          <Text style={styles.chosen}>{t(chosen)}</Text>
          <IconFont name="ic_arrow_10_down" size={10} color={colors.qk_tertiaryInfoColor} />
        </View>
      </ModalDropdown>
      {refillBy === RefillBy.Num ? (
        <NumberField
          title={t('refillQuantity')}
          style={styles.field}
          value={refillNum}
          editable={canEdit}
          onlyInteger
          onChange={(num) => onChange({ refillNum: num })}
        />
      ) : null}
    </View>
  );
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
    choice: {
      minHeight: 36,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 10,
      borderRadius: 6,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
    },
    chosen: text.value,
    note: { ...text.note, paddingLeft: 26 },
    days: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 6,
      paddingLeft: 26,
      paddingTop: 8,
    },
  });
}
