import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNewDay } from '../../components/filter/useNewDay';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { known } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { writtenDayOfYear, writtenMonth } from '../../core/texts/writtenDay';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AttendanceInfoRow } from './AttendanceInfoRow';
import { getCheckTime, StaffAttendanceStatisticsStore } from './attendanceStores';
import type { MonthDay } from './attendanceSvc';

interface Params {
  id: number;
  name: string;
}

const stateOf = ({ isLate, isEarly, isMissing }: MonthDay) =>
  [isLate && t('late'), isEarly && t('leftEarly'), isMissing && t('noClockOut')]
    .filter(Boolean)
    .join(' ');

/** One person's month, with the days on which he came late, left early or didn't sign out. */
export const StaffAttendanceStatisticsScreen = observer(function StaffAttendanceStatisticsScreen(
  props: ScreenProps<Params>,
) {
  const { id, name } = props.route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new StaffAttendanceStatisticsStore(id));

  function turn(months: number) {
    store
      .turnTo(dayjs(`${store.month}-01`).add(months, 'month').format('YYYY-MM'))
      .catch(showError);
  }

  const [today, setToday] = useState(DateUtl.currentDate);
  useNewDay({ start: '', end: today }, (_start, day) => {
    setToday(day);
    if (today.startsWith(store.month)) store.turnTo(DateUtl.monthStr(day)).catch(() => undefined);
  });

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={name} />
      <DuoContentSafeAreaView>
        <View style={styles.month}>
          <Turn label={t('lastMonth')} isBack onPress={() => turn(-1)} />
          <Text style={styles.monthText}>{writtenMonth(store.month)}</Text>
          <Turn label={t('nextMonth')} onPress={() => turn(1)} />
        </View>
        <View style={styles.counts}>
          {(
            [
              ['late', 'isLate'],
              ['leftEarly', 'isEarly'],
              ['noClockOut', 'isMissing'],
            ] as const
          ).map(([title, kind]) => (
            <Text
              key={kind}
              style={styles.count}
            >{`${t(title)} ${known(!store.isUnknown, store.count(kind))}`}</Text>
          ))}
        </View>
        <View style={styles.table}>
          <AttendanceInfoRow menu titles={[t('date'), t('clockIn'), t('clockOut'), t('state')]} />
          <PagedList
            store={store}
            estimatedItemSize={44}
            renderItem={({ item }) => (
              <AttendanceInfoRow
                titles={[
                  writtenDayOfYear(item.bizDate),
                  getCheckTime(item.inTime, 'in'),
                  getCheckTime(item.outTime, 'out'),
                  stateOf(item),
                ]}
              />
            )}
          />
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function Turn(props: { label: string; isBack?: boolean; onPress: () => void }) {
  const { label, isBack, onPress } = props;
  return (
    <Touchable
      hitSlop={12}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={isBack && back}
    >
      <IconFont name="ic_arrow_10" size={14} color="#8C8C8C" />
    </Touchable>
  );
}

const back = { transform: [{ rotate: '180deg' }] };

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    month: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 24,
      padding: 12,
    },
    monthText: { ...text.name, color: colors.qk_primaryInfoColor },
    counts: { flexDirection: 'row', justifyContent: 'space-around', paddingVertical: 8 },
    count: { ...text.body, color: colors.qk_secondaryInfoColor },
    table: { flex: 1, marginTop: 10, marginHorizontal: 10 },
  });
}
