import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import type { IconName } from '../../../components/icons/IconFontSet';
import { useReading } from '../../../components/list/useReading';
import { type Gradient, GradientColors } from '../../../components/theme/ThemeKit';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import type { PlanStates } from './CouponPlan';
import { openNewUserCouponsEntry } from './openNewUserCouponsEntry';
import { RuleCard } from './RuleCard';

interface Rule {
  title: TextKey;
  tip: TextKey;
  flag: 'saleFlag' | 'rechargeFlag' | 'birthdayFlag' | 'memberDayFlag' | 'newUserFlag';
  plan: keyof PlanStates;
  icon?: IconName;
  color: Gradient;
  route: string;
  /** Instead of opening the route with the right for rules. */
  open?: typeof openNewUserCouponsEntry;
}

const { blue, pink, purple, green } = GradientColors;

const RULES: Rule[] = [
  {
    title: 'saleSendRule',
    tip: 'saleSendRuleTip',
    flag: 'saleFlag',
    plan: 'billedCoupsPlan',
    color: blue,
    route: 'ConsumerRuleScreen',
  },
  {
    title: 'rechargeSendRule',
    tip: 'rechargeSendRuleTip',
    flag: 'rechargeFlag',
    plan: 'rechargeCoupsPlan',
    color: green,
    icon: 'kuaijiegongneng-chongzhi',
    route: 'ConsumerToSendCoupons',
  },
  {
    title: 'birthdayCoupon',
    tip: 'birthdayCouponTip',
    flag: 'birthdayFlag',
    plan: 'birthdayCoupPlan',
    color: pink,
    icon: 'home-calendar',
    route: 'BirthdayToSendCoupons',
  },
  {
    title: 'memberDayCoupon',
    tip: 'memberDayCouponTip',
    flag: 'memberDayFlag',
    plan: 'memberDayCoupPlan',
    color: purple,
    icon: 'ic_vip_card',
    route: 'VipMemberToSendCoupons',
  },
  {
    title: 'newUserCoupon',
    tip: 'newUserCouponTip',
    flag: 'newUserFlag',
    plan: 'newUserCoupPlan',
    color: green,
    icon: 'ic_user',
    route: 'NewUserToSendCoupons',
    open: openNewUserCouponsEntry,
  },
];

/** The rules by which customers get coupons without anybody thinking of it. */
export const CouponsAutoGrantScreen = observer(function CouponsAutoGrantScreen(props: ScreenProps) {
  const { navigation } = props;
  const [store] = useState(() => new ConsumerToSendCouponsStore());
  const { isReading, unread } = useReading(() => store.fetchGiveCoupsPlan());

  function openRule({ title, route, open }: Rule) {
    if (open) return open(navigation, store);
    const { rules } = Features.coupons;
    if (!PermissionSvc.hasPermissionAndShowMessage(rules, t('notAutoSendPre'))) return;
    navigation.navigate(route, { store, sendCouponsStore: store, title: t(title) });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('autoGrantCoupons')} />
      <DuoContentSafeAreaView>
        {unread}
        {isReading || unread ? null : (
          <ScrollView contentContainerStyle={styles.cards}>
            {RULES.map((rule) => (
              <RuleCard
                key={rule.route}
                title={t(rule.title)}
                tip={t(rule.tip)}
                flag={store[rule.flag]}
                hasEndedCoupon={store.endedPlans.includes(rule.plan)}
                icon={rule.icon}
                color={rule.color}
                onPress={() => openRule(rule)}
              />
            ))}
          </ScrollView>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  cards: { gap: 10, padding: 10 },
});
