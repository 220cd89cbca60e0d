import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { EmptyView } from '../../components/list/EmptyView';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TierGift } from '../pay/TierGift';
import { PaymentRules } from './PaymentRules';
import { RechargeActApi } from './RechargeActApi';
import { RechargeType } from './RechargeType';
import { StoredPayRuleStore } from './StoredPayRuleStore';

/** What the shop adds to recharges, and how the money pays later. */
export const RechargeInfoScreen = observer(function RechargeInfoScreen(props: ScreenProps) {
  const [index, setIndex] = useState(0);
  const [payRule] = useState(() => new StoredPayRuleStore());
  const leave = useUnsavedWork({ ...props, hasChanges: () => payRule.isTouched });
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('storedValueRules')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={[
            { key: 'recharge', item: { title: t('rechargeRule') } },
            { key: 'payment', item: { title: t('paymentRule') } },
          ]}
          activeItemIndex={index}
          onTabItemClick={setIndex}
        />
        {index ? <PaymentRules store={payRule} /> : <GiftRule navigation={props.navigation} />}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const GiftRule = observer(function GiftRule({ navigation }: Pick<ScreenProps, 'navigation'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { systemParam } = stores.commonStore;

  const reading = useReading(() => RechargeActApi.getRechargeList());
  const { answer: rule, read, isReading, unread } = reading;
  useEffect(() => navigation.addListener('focus', read), [read, navigation]);

  function openCouponRule() {
    const { rules } = Features.coupons;
    if (!PermissionSvc.hasPermissionAndShowMessage(rules, t('notAutoSendPre'))) return;
    navigation.navigate('ConsumerToSendCoupons', { title: t('rechargeSendRule') });
  }

  const tiers = rule?.execVal?.execOther ?? [];
  const isShare = Number(rule?.execVal?.execType) === RechargeType.Scale;
  if (unread) return unread;
  return (
    <Page>
      <ScrollView>
        {systemParam.recharge_rule_fixed_money === '1' ? (
          <Text style={styles.tip}>{t('fixedTierRechargeTip')}</Text>
        ) : null}
        {isReading || tiers.length ? null : <EmptyView desc={t('noRechargeTiers')} />}
        <View style={styles.rows}>
          {tiers.map((tier) => (
            <FormEditorCell
              key={String(tier.num)}
              title={`${t('recharge')} ${moneyInWords(Number(tier.num))}`}
              accessoryView={<TierGift tier={tier} unit={isShare ? '%' : undefined} />}
              readOnly
              showSeparator
            />
          ))}
        </View>
        <View style={styles.rows}>
          <FormEditorCell title={t('rechargeSendRule')} onPress={openCouponRule} />
        </View>
      </ScrollView>
      <FormFooter
        text={t(tiers.length ? 'editRechargeRule' : 'addNewRule')}
        disabled={isReading}
        onClick={() => navigation.navigate('RechargeEditScreen')}
      />
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    rows: { marginTop: 10 },
    tip: { ...texts(theme).note, paddingHorizontal: 20, paddingTop: 12 },
  });
}
