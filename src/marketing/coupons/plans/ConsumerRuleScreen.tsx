import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import { RuleCard } from './RuleCard';

interface Params {
  sendCouponsStore: ConsumerToSendCouponsStore;
}

/** The two ways to give coupons for sales, of which one is in force at most. */
export const ConsumerRuleScreen = observer(function ConsumerRuleScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { sendCouponsStore } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const openLevels = () =>
    navigation.navigate('ConsumerToSendCoupons', {
      couponsType: 3,
      title: t('levelSaleSend'),
      store: sendCouponsStore,
    });
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('saleSendRule')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.cards}>
          <RuleCard
            title={t('levelSend')}
            tip={t('levelSendTip')}
            flag={sendCouponsStore.consumerFlag}
            hasEndedCoupon={sendCouponsStore.endedPlans.includes('billedCoupsPlan')}
            onPress={openLevels}
          />
          <RuleCard
            title={t('scaleSend')}
            tip={t('scaleSendTip')}
            flag={sendCouponsStore.ratioFlag}
            onPress={() => navigation.navigate('ConsumeRatioScreen', { sendCouponsStore })}
          />
          <Text style={styles.notice}>
            {`${t('pleaseTakeNotice')}\n${t('openWillStopAnother')}`}
          </Text>
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    cards: { gap: 10, padding: 10 },
    notice: { ...texts(theme).note, padding: 6 },
  });
}
