/*
 * Shows the recharge tiers of the shop's rule as cards and hands the pressed one over. The rule is
 * read when the page opens and its tiers go through tiersInMoney, so the cards and the receiver
 * work with the same amounts. Control then parts in two: a form that waits beneath takes the tier
 * through onChoose and this page closes, or, without such a form, the page gives its place to a
 * new one. While the rule is being read, or its reading has failed, the empty view stays away, so
 * that a failure isn't taken for a shop without tiers.
 */
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { EmptyView } from '../../components/list/EmptyView';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RechargeActApi } from '../rechargeRule/RechargeActApi';
import { tiersInMoney } from '../rechargeRule/tiersInMoney';
import type { ChosenTier, RechargeTier } from './RechargeStore';
import { TierGift } from './TierGift';

interface Params {
  custId?: number;
  completeHandler?: () => void;
  isForBill?: boolean;
  /** The form beneath takes the tier. */
  onChoose?: (tier: ChosenTier) => void;
}

/** Where a shop takes only certain amounts, a recharge begins with one of them. */
export function FixedRechargeSelectionScreen({ navigation, route }: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const reading = useReading(() => RechargeActApi.getRechargeList());
  const { answer: rule, read, isReading, unread } = reading;

  // The tier goes along with the id of the rule it was read from, as the store books both
  // together.
  function choose(fixedRechargeRuleItem: RechargeTier) {
    // onChoose is split off so that custId, completeHandler and isForBill travel on to the form
    // without it.
    const { onChoose, ...params } = route.params;
    const tier = { fixedRechargeRuleItem, rechargeEventId: rule?.id };
    // Replaces instead of pushing, so that going back from the form doesn't end at this choice.
    if (!onChoose) return navigation.replace('RechargeV2Screen', { ...params, ...tier });
    onChoose(tier);
    navigation.goBack();
  }

  // A shop without a rule counts as one without tiers, and gets the empty view with its button to
  // read again.
  const tiers = rule ? tiersInMoney(rule) : [];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseRechargeTier')} />
      <DuoContentSafeAreaView>
        {unread}
        {isReading || unread || tiers.length ? null : (
          <EmptyView desc={t('noRechargeTiers')} containReload onReloadHandler={read} />
        )}
        {tiers.length ? (
          <ScrollView contentContainerStyle={styles.list}>
            {tiers.map((tier) => (
              <Touchable
                key={String(tier.num)}
                style={styles.card}
                accessibilityRole="button"
                onPress={() => choose(tier)}
              >
                <Text style={styles.amount}>{moneyInWords(Number(tier.num))}</Text>
                <TierGift tier={tier} />
              </Touchable>
            ))}
          </ScrollView>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    list: { padding: 14, gap: 10 },
    card: {
      minHeight: 72,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 18,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    amount: texts(theme).figure,
  });
}
