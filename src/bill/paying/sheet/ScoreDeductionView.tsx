import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { figureText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { affordableGrades, type ScoreGrade } from '../../sale/scoreDeduction';
import { deductScore } from '../points/deductScore';
import { lackText } from '../points/lackText';
import type { ScoreDeductionProps } from './ScoreDeductionBaseView';
import { ToolCard } from './ToolCard';

const NOTHING: ScoreGrade = { score: 0, money: 0 };

/** Lets one of the shop's grades of points pay. */
export function ScoreDeductionView({ store, onClose }: ScoreDeductionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { scorePayment } = store;
  const { scoreDeductionItem: item, maxDeductionMoney, paid } = scorePayment;
  const grades = item ? affordableGrades(item, maxDeductionMoney) : [];

  function choose(grade: ScoreGrade) {
    deductScore(store, grade);
    onClose();
  }

  return (
    <ToolCard
      title={t('scoreDeduction')}
      subtitle={`${t('scoreOfCustomer')}${figureText(item?.allScore)}  ${lackText(scorePayment)}`.trim()}
      onClose={onClose}
    >
      {[...grades, NOTHING].map((grade) => {
        const { score, money } = grade;
        return (
          <TouchableOpacity
            key={score}
            style={styles.row}
            accessibilityRole="radio"
            aria-checked={score === paid.score}
            onPress={() => choose(grade)}
          >
            <Text style={[styles.text, score === paid.score && styles.chosen]}>
              {score
                ? t('scorePaysMoney', { score: figureText(score), money: moneyText(money) })
                : t('noScore')}
            </Text>
          </TouchableOpacity>
        );
      })}
    </ToolCard>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      height: 50,
      justifyContent: 'center',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    text: texts(theme).value,
    chosen: { color: colors.qk_primaryColor },
  });
}
