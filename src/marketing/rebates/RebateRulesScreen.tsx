import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import type { IconName } from '../../components/icons/IconFontSet';
import { StatusTag } from '../../components/list/StatusTag';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import {
  type Gradient,
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { getAutoCouponsStatusProps } from '../coupons/plans/getAutoCouponsStatusProps';
import { RebateRulesStoreProvider, useRebateRulesStore } from './RebateRulesStoreProvider';
import { ExecType } from './rebateRule';

export const RebateRulesScreen = (props: ScreenProps) => (
  <RebateRulesStoreProvider>
    <RebateRules {...props} />
  </RebateRulesStoreProvider>
);

/** What customers get back for their purchases, as gift money and as coupons. */
const RebateRules = observer(function RebateRules({ navigation }: ScreenProps) {
  const { rebateMoneyStore: money, rebateCouponStore: coupons } = useRebateRulesStore();
  const styles = withPropsStyles(useTheme(), getStyles);

  const { answer, read, unread } = useReading(() =>
    Promise.all([money.load(), coupons.fetchGiveCoupsPlan()]),
  );
  useWhenBack(read);

  const mayChange = () =>
    PermissionSvc.hasPermissionAndShowMessage(Features.coupons.rules, t('notAutoSendPre'));

  const opens = (name: string, params?: object) => () => {
    if (mayChange()) navigation.navigate(name, params);
  };

  async function toggle() {
    if (!mayChange()) return;
    try {
      const isStarted = await withLoading(() => money.toggle());
      Toast.success(t(isStarted ? 'openSuccess' : 'stopSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  const { flag, rule, isEditable } = money;
  const isLadder = rule?.execVal.execType === ExecType.ByLadder;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('rebates')}
        navigationRightItem={t('rebateStatistics')}
        onRightClickHandler={() => navigation.navigate('RebateStatisticsScreen')}
      />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.cards}>
          <View style={styles.heading}>
            <Text style={styles.title}>{t('rebateRules')}</Text>
            <Text style={styles.tip}>{t('rebateRulesTip')}</Text>
          </View>
          {answer ? (
            <>
              <RuleCard
                title={t('moneyRebate')}
                tip={rule ? t(isLadder ? 'byLadderRule' : 'byProportionRule') : t('moneyRebateTip')}
                {...{ icon: 'kuaijiegongneng-shoukuan', color: GradientColors.green, flag }}
              >
                {isEditable ? (
                  <>
                    <Action title={t('byProportion')} onPress={opens('RebateByProportionScreen')} />
                    <Action title={t('byLadder')} onPress={opens('RebateByLadderScreen')} />
                    {flag === undefined ? null : (
                      <Action title={t(flag === 1 ? 'stopUsing' : 'startUse')} onPress={toggle} />
                    )}
                  </>
                ) : (
                  <Text style={styles.tip}>{t('ruleOfAnotherShop')}</Text>
                )}
              </RuleCard>
              <RuleCard
                title={t('couponRebate')}
                tip={t('saleSendRuleTip')}
                icon="youhuiquanfafang-xiaofeisongquan"
                color={GradientColors.blue}
                flag={coupons.saleFlag}
              >
                <Action
                  title={t('setUp')}
                  onPress={opens('ConsumerRuleScreen', { sendCouponsStore: coupons })}
                />
              </RuleCard>
            </>
          ) : (
            unread
          )}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface CardProps {
  title: string;
  tip: string;
  icon: IconName;
  color: Gradient;
  flag?: number;
  children: ReactNode;
}

function RuleCard({ title, tip, icon, color, flag, children }: CardProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <FuncIcon name={icon} backgroundColor={color} />
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text style={styles.name}>{title}</Text>
            <StatusTag {...getAutoCouponsStatusProps(flag)} />
          </View>
          <Text style={styles.tip}>{tip}</Text>
        </View>
      </View>
      <View style={styles.actions}>{children}</View>
    </View>
  );
}

function Action({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable accessibilityRole="button" hitSlop={10} onPress={onPress}>
      <Text style={styles.action}>{title}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cards: { gap: 10, padding: 12 },
    heading: { gap: 2, padding: 4 },
    title: text.heading,
    tip: { ...text.note, flexShrink: 1 },
    card: {
      gap: 14,
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    texts: { flex: 1, gap: 6 },
    name: text.title,
    actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 20 },
    action: text.link,
  });
}
