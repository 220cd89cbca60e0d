import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { useReading } from '../../components/list/useReading';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { purchaseMoneyText } from '../../purchase/purchasePrices';
import { DistributionCenterStore } from './DistributionCenterStore';

/** The shop as a distributor: what it has handed on, to whom, and what that came to. */
export const DistributionCenterScreen = observer(function DistributionCenterScreen({
  navigation,
}: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new DistributionCenterStore());
  const info = store.distributorInfo;

  const { emptiness } = useReading(store.fetchDistributorInfo);

  const cells = info && [
    [t('myTeam'), String(info.teamNum ?? 0)],
    [t('pickupBills'), String(info.pickupNum ?? 0)],
    [t('pickupMoney'), purchaseMoneyText(info.pickupMoney)],
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('distributionCenter')} />
      <DuoContentSafeAreaView>
        {info ? (
          <ScrollView>
            <LinearGradient {...colors.chromeColor} style={styles.top}>
              <View style={styles.card}>
                <View style={styles.head}>
                  <KZImageView source={info.vxCaption?.logoFileId} style={styles.logo} />
                  <View style={styles.names}>
                    <Text style={styles.name} numberOfLines={1}>
                      {info.name}
                    </Text>
                    <Text style={styles.note}>
                      {t('distributorSince', {
                        name: info.chainName ?? '',
                        date: DateUtl.dateText(info.joinedDate),
                      })}
                    </Text>
                  </View>
                </View>
                <View style={styles.cells}>
                  {cells?.map(([title, value]) => (
                    <View key={title} style={styles.cell}>
                      <Text style={styles.note}>{title}</Text>
                      <Text style={styles.value}>{value}</Text>
                    </View>
                  ))}
                </View>
              </View>
            </LinearGradient>
            <View style={styles.rows}>
              <FormEditorCell
                title={t('myTeam')}
                onPress={() =>
                  navigation.navigate('DistributionTeamOrgScreen', { distId: info.id })
                }
                showSeparator
              />
              <FormEditorCell
                title={t('pickupDetails')}
                onPress={() => navigation.navigate('PickupDetailScreen')}
                showSeparator
              />
              <FormEditorCell
                title={t('distributionReconciliation')}
                onPress={() => navigation.navigate('DistributionReconciliationScreen')}
              />
            </View>
          </ScrollView>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    top: { padding: 16, paddingBottom: 24 },
    card: {
      width: '100%',
      maxWidth: 720,
      alignSelf: 'center',
      gap: 16,
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    logo: { width: 48, height: 48, borderRadius: 24, overflow: 'hidden' },
    names: { flex: 1, gap: 4 },
    name: text.heading,
    note: text.note,
    cells: { flexDirection: 'row' },
    cell: { flex: 1, alignItems: 'center', gap: 6 },
    value: text.amount,
    rows: { marginTop: 10 },
  });
}
