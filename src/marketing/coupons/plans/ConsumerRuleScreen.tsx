import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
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
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('saleSendRule')} />
      <DuoContentSafeAreaView style={styles.page}>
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
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: theme.colors.qk_primaryBackgroundColor },
    cards: { gap: 10, padding: 10 },
    notice: { ...texts(theme).note, lineHeight: 22, padding: 6 },
  });
}
