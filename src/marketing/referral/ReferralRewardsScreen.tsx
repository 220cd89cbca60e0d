import { ScrollView, StyleSheet, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { HelpDocButton } from '../../components/guide/HelpDocButton';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { known } from '../../components/list/ListBaseStore';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { FittingText } from '../../platform/FittingText';
import { referralApi } from './referralApi';
import { ReferralRewardsDataList, ReferralRewardsFuncList } from './referralHome';

/** What came of customers who bring others, and the ways to its pages. */
export function ReferralRewardsScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { answer, read, unread } = useReading(() => referralApi.getReferralStat());
  useWhenBack(read);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('referralReward')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.cards}>
          {answer ? null : unread}
          <View style={styles.card}>
            {ReferralRewardsDataList().map(({ title, key, text }) => (
              <View key={key} style={styles.figure}>
                {key ? (
                  <>
                    <FittingText style={styles.value}>
                      {known(answer, text(answer?.data?.[key] ?? 0))}
                    </FittingText>
                    <FittingText style={styles.name} numberOfLines={2}>
                      {title}
                    </FittingText>
                  </>
                ) : null}
              </View>
            ))}
          </View>
          <View style={styles.card}>
            {ReferralRewardsFuncList().map((tile) => (
              <DebouncedTouchable
                key={tile.screenName}
                style={styles.tile}
                accessibilityRole="button"
                onPress={() => {
                  const mayOpen = PermissionSvc.hasPermissionAndShowMessage(tile.permission);
                  if (mayOpen) navigation.navigate(tile.screenName);
                }}
              >
                <FuncIcon name={tile.iconName} backgroundColor={tile.iconBackgroundColor} />
                <FittingText style={styles.name} numberOfLines={2}>
                  {tile.title}
                </FittingText>
              </DebouncedTouchable>
            ))}
          </View>
        </ScrollView>
        <HelpDocButton docId={AppConfig.referralDocId} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cards: { gap: 10, padding: 12 },
    card: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-between',
      padding: 12,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    figure: { width: '30%', minHeight: 88, paddingTop: 12, gap: 6 },
    value: text.figure,
    name: { ...text.note, textAlign: 'left' },
    tile: { width: '30%', alignItems: 'center', gap: 8, paddingVertical: 10 },
  });
}
