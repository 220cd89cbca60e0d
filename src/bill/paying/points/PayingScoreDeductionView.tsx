import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { LabelledSwitch } from '../../../components/form/LabelledSwitch';
import { ActionSheet } from '../../../components/popup/ActionSheet';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { figureText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { navigationRef } from '../../../navigation/navigationRef';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { affordableGrades, hasGrades, type ScoreGrade } from '../../sale/scoreDeduction';
import { deductScore, switchScoreDeduction } from './deductScore';
import { lackText } from './lackText';

interface Props {
  store: SaleEditorStore;
}

/** Lets the customer pay a part of the sale with points. */
export const PayingScoreDeductionView = observer(function PayingScoreDeductionView({
  store,
}: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { scorePayment } = store;
  const item = scorePayment.scoreDeductionItem;
  if (!item) return null;
  const { paid } = scorePayment;
  const { money } = scorePayment.optimalDeductionRule;
  const lack = lackText(scorePayment);

  const gradeText = (grade: ScoreGrade) =>
    t('scorePaysMoney', { score: figureText(grade.score), money: moneyText(grade.money) });

  function chooseGrade(grades: ScoreGrade[]) {
    const options = grades.map(gradeText);
    ActionSheet.showActionSheetWithOptions({ options }, (index) => {
      if (!grades[index]) return;
      deductScore(store, grades[index]);
    });
  }

  function edit() {
    if (item && hasGrades(item))
      chooseGrade(affordableGrades(item, scorePayment.maxDeductionMoney));
    else navigationRef.navigate('ScoreRedeemModalScreen', { store });
  }

  return (
    <View style={styles.cell}>
      <View style={styles.line}>
        <LabelledSwitch
          style={styles.titles}
          accessibilityLabel={t('scoreDeduction')}
          value={paid.money > 0}
          disabled={!paid.money && Boolean(lack)}
          onValueChange={(isOn) => switchScoreDeduction(store, isOn)}
        >
          <Text style={styles.title}>{t('scoreDeduction')}</Text>
          <Text style={styles.detail}>
            {t('scoreOfCustomer')}
            <Text style={styles.figure}>{figureText(item.allScore)}</Text>
            {money > 0 ? (
              <>
                {`  ${t('canPay')}`}
                <Text style={styles.figure}>{moneyText(money)}</Text>
              </>
            ) : null}
            {lack ? `  ${lack}` : null}
          </Text>
        </LabelledSwitch>
      </View>
      {paid.money ? (
        <TouchableOpacity style={styles.deducted} accessibilityRole="button" onPress={edit}>
          <Text style={styles.deductedText}>
            {t('use')} <Text style={styles.editable}>{paid.score}</Text> {t('scoreUnit')}
          </Text>
          <Text style={styles.money}>{moneyText(-paid.money)}</Text>
        </TouchableOpacity>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cell: {
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { minHeight: 56, flexDirection: 'row', alignItems: 'center', gap: 12 },
    titles: { flex: 1, gap: 3 },
    title: text.value,
    detail: text.caption,
    figure: { fontWeight: 'bold', color: colors.qk_secondaryInfoColor },
    deducted: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    deductedText: text.body,
    editable: {
      fontSize: ScreenScale.fontSize(18),
      textDecorationLine: 'underline',
      color: colors.qk_primaryColor,
    },
    money: { ...text.title, fontWeight: '500' },
  });
}
