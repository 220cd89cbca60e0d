import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { StatusTag } from '../../components/list/StatusTag';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { signed } from './CheckFigures';
import { type CheckPlan, checkTypeName, planStateName } from './checkPlans';
import { mayTake, type PlanAction, planActions } from './planActions';

interface Props {
  plan: CheckPlan;
  onPress: () => void;
  onAction: (action: PlanAction) => void;
}

const STATES: Record<number, string> = { 1: 'warning', 2: 'success' };

/** A plan in a list; a swipe offers what its state and the user's position allow. */
export function CheckPlanCell({ plan, onPress, onAction }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, checkType, flag, hasDiff, diffNum = 0, proDate, matchedTokens } = plan;
  const { createdBy, shopId: shop } = plan.vxCaption ?? {};
  const actions = planActions(flag)
    .filter(mayTake)
    .map((action) => ({
      text: t(action.title),
      isSafe: action.title !== 'cancellation',
      onPress: () => onAction(action),
    }));
  return (
    <SwipeRow rightActions={actions}>
      <TouchableOpacity
        style={styles.row}
        accessibilityRole="button"
        testID="check-plan"
        onPress={onPress}
      >
        <View style={styles.line}>
          <HighlightText style={styles.number} text={billNo} keywords={matchedTokens} />
          <StatusTag text={t(checkTypeName(checkType))} status="info" />
          <View style={styles.space} />
          <StatusTag text={t(planStateName(flag))} status={STATES[flag]} />
        </View>
        <View style={styles.line}>
          <Text style={styles.note} numberOfLines={1}>
            {[
              DateUtl.dateText(proDate),
              createdBy,
              stores.commonStore.enableCheckMultiShopBill && shop,
            ]
              .filter(Boolean)
              .join(' · ')}
          </Text>
          {hasDiff === 1 ? (
            <Text style={[styles.difference, diffNum > 0 && styles.surplus]}>
              {`${t('profitLoss')} ${signed(diffNum)}`}
            </Text>
          ) : null}
          {hasDiff === 2 ? <Text style={styles.agreed}>{t('noProfitLoss')}</Text> : null}
        </View>
      </TouchableOpacity>
    </SwipeRow>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      gap: 8,
      paddingHorizontal: 16,
      paddingVertical: 14,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    number: text.name,
    space: { flex: 1 },
    note: { ...text.note, flex: 1 },
    difference: { ...text.body, color: colors.qk_redTagColor },
    surplus: { color: colors.qk_greenTagColor },
    agreed: text.note,
  });
}
