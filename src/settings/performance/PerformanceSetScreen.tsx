import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { shopNow } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckRow } from '../CheckRow';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { COUNTED, type Counted, PerformanceSetStore } from './PerformanceSetStore';

const TITLES: Record<Counted, TextKey> = {
  performance_inc_store_value_cost: 'performanceContainPrincipal',
  performance_inc_gift_pay: 'performanceContainGiftAmount',
  performance_inc_groupon_favor: 'Tik Tok coupon discount included in the performance',
  performance_inc_score_deduction: 'performanceContainScoreDeduction',
};

/** How the boss counts what his staff sell, and what he expects of each. */
export const PerformanceSetScreen = observer(function PerformanceSetScreen({
  navigation,
  route,
}: ScreenProps<{ backHandler?: () => void } | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PerformanceSetStore());
  const thisYear = shopNow().getFullYear();
  const years = [thisYear, thisYear + 1];
  const money = { curMoneyUnit: stores.commonStore.curMoneyUnit };

  async function toggle(code: Counted) {
    if (await saveSetting(() => store.toggle(code))) route.params?.backHandler?.();
  }

  const chooseStatistics = (type: '0' | '1') =>
    store.chooseStatistics(type).then(() => Toast.show(t('setSuccess')), showError);

  return (
    <SettingPage title={t('salesPerformanceSet')} source={store}>
      {() => (
        <>
          {COUNTED.map((code) => (
            <CheckRow
              key={code}
              title={t(TITLES[code])}
              isChecked={store.counted[code]}
              onPress={() => toggle(code)}
            />
          ))}
          <ChoiceRows<'0' | '1'>
            title={t('salesStatisticsType')}
            value={store.saleStatisticsType}
            options={[
              {
                key: '0',
                title: t('salesStatisticsEqually'),
                note: t('salesStatisticsEquallySample', money),
              },
              {
                key: '1',
                title: t('salesStatisticsSame'),
                note: t('salesStatisticsSameSample', money),
              },
            ]}
            onChange={chooseStatistics}
          />
          <View style={[styles.row, styles.goals]}>
            <LabelledSwitch
              style={styles.goalTitle}
              value={store.performanceSwitch}
              accessibilityLabel={t('staffPerformanceGoal')}
              onValueChange={(isOn) => store.savePerformanceSwitch(isOn).catch(showError)}
            >
              <Text style={styles.title}>{t('staffPerformanceGoal')}</Text>
              <Touchable
                hitSlop={12}
                accessibilityRole="button"
                accessibilityLabel={t('explain')}
                onPress={() => AppAlert.alert(t('hint'), t('staffGoalTip'))}
              >
                <IconFont name="ic_tips" size={12} color={colors.qk_tertiaryInfoColor} />
              </Touchable>
            </LabelledSwitch>
          </View>
          {store.performanceSwitch ? (
            <>
              <TabsView
                items={years.map((year) => ({ key: year, item: { title: String(year) } }))}
                activeItemIndex={years.indexOf(store.year)}
                onTabItemClick={(index) => store.chooseYear(years[index]).catch(showError)}
              />
              <View style={styles.head}>
                <Text style={[styles.headText, styles.name]}>{t('staff')}</Text>
                <Text style={[styles.headText, styles.cell]}>{t('SalesMonthlyGoal')}</Text>
                <Text style={[styles.headText, styles.cell]}>{t('SalesYearlyGoal')}</Text>
              </View>
              {store.achieveGoalYearList.map(({ id: userId, userName, shopId, salesMoney }) => (
                <View key={userId}>
                  <View style={styles.row}>
                    <Text style={[styles.value, styles.name]} numberOfLines={1}>
                      {userName}
                    </Text>
                    <View style={styles.cell}>
                      <Touchable
                        hitSlop={{ top: 10, bottom: 10 }}
                        accessibilityRole="link"
                        accessibilityLabel={`${userName} ${t('setting')}`}
                        onPress={() =>
                          navigation.navigate('MonthlyGoalSetScreen', {
                            shopId,
                            userId,
                            userName,
                            store,
                          })
                        }
                      >
                        <Text
                          style={[styles.value, { color: colors.qk_primaryColor }, styles.link]}
                        >
                          {t('setting')}
                        </Text>
                      </Touchable>
                    </View>
                    <Text style={[styles.value, styles.cell]}>
                      {salesMoney === undefined ? '-' : moneyText(salesMoney)}
                    </Text>
                  </View>
                  <SeparatorLine />
                </View>
              ))}
            </>
          ) : null}
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 50 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.note, flexShrink: 1, color: colors.qk_primaryInfoColor },
    goals: { marginTop: 10 },
    goalTitle: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    head: { flexDirection: 'row', paddingHorizontal: 16, paddingVertical: 10 },
    headText: text.caption,
    name: { flex: 1, textAlign: 'left' },
    cell: { flex: 1, alignItems: 'center', textAlign: 'center' },
    value: { ...text.body, color: colors.qk_primaryInfoColor },
    link: { textDecorationLine: 'underline' },
  });
}
