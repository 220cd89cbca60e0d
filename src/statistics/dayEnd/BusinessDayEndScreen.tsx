import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { MonthCalendar } from '../../components/picker/MonthCalendar';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BusinessDayEndStore } from './BusinessDayEndStore';

/** On which days there was business. A tap on one shows what each shop did. */
export const BusinessDayEndScreen = observer(function BusinessDayEndScreen({
  navigation,
  route,
}: ScreenProps<{ selectedShopIds?: string } | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new BusinessDayEndStore(route.params?.selectedShopIds));

  const [month, setMonth] = useState(() => DateUtl.currentDate().slice(0, 7));
  const { unread } = useReading(() => store.loadMonth(month), { subject: month });

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('dayEnds')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          <MonthCalendar
            markingType="custom"
            // Days with business are the grey ones, and days to come are fainter still.
            theme={{
              textDisabledColor: colors.qk_secondaryInfoColor,
              dayTextColor: `${colors.qk_tertiaryInfoColor}80`,
            }}
            // They are grey too, with business or without.
            hideExtraDays
            markedDates={store.markedDatesData}
            onMonthChange={({ dateString }) => setMonth(dateString.slice(0, 7))}
            onDayPress={({ dateString }) => {
              store.setTodayDateData({ dateString });
              navigation.navigate('BusinessDayEndDetailScreen', { store, day: dateString });
            }}
          />
          {unread ?? <Text style={styles.tip}>{t('dayEndsTip')}</Text>}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tip: { ...texts(theme).caption, padding: 16 },
  });
}
