import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { writtenMonthOfYear } from '../../core/texts/writtenDay';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { GoalInput } from './GoalInput';
import { MonthlyGoalStore } from './MonthlyGoalStore';
import type { PerformanceSetStore } from './PerformanceSetStore';

interface Params {
  shopId: number;
  userId: number;
  userName: string;
  store: PerformanceSetStore;
}

/** Sets what somebody is to sell in each month of a year. */
export const MonthlyGoalSetScreen = observer(function MonthlyGoalSetScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { userId, shopId, userName, store: list } = route.params;
  const [store] = useState(() => new MonthlyGoalStore(userId, shopId, list.year));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  async function save() {
    if (!(await saveSetting(store.save))) return;
    list.getYearGoal().catch(showError);
    navigation.goBack();
  }

  return (
    <SettingPage title={userName} source={store} onSave={save} onBack={leave}>
      {() => (
        <View style={styles.table}>
          <View style={styles.row}>
            <Text style={[styles.month, styles.sum]}>{t('goalOfYear', { year: store.year })}</Text>
            <Text style={[styles.goal, styles.sum, styles.total]}>{moneyText(store.yearGoal)}</Text>
          </View>
          {store.months.map((goal, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a month is its place
            <View key={index} style={styles.row}>
              <Text style={styles.month}>{writtenMonthOfYear(index + 1)}</Text>
              <View style={styles.goal}>
                <GoalInput
                  month={index + 1}
                  goal={goal === null ? '' : String(goal)}
                  onValueChange={store.setGoal}
                />
              </View>
            </View>
          ))}
        </View>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    table: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      minHeight: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    month: { ...text.value, width: '60%' },
    goal: { width: '40%' },
    sum: { fontWeight: '600' },
    total: { ...text.value, textAlign: 'center' },
  });
}
