import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AutoRulePage } from './AutoRulePage';
import { DAY_COUNT, EditLoyaltyDayPointsStore, MemberDayType } from './EditLoyaltyDayPointsStore';

/** Changes on which days of the month or week the shop multiplies points. */
export const EditLoyaltyDayPointsScreen = observer(function EditLoyaltyDayPointsScreen(
  props: ScreenProps,
) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new EditLoyaltyDayPointsStore());
  const { type, days, editable } = store;
  const all = Array.from({ length: DAY_COUNT[type] }, (_, index) => index + 1);
  return (
    <AutoRulePage {...props} store={store} title={t('loyaltyDayMultiplePoints')}>
      <FormRadioCell
        title={t('loyaltyDays')}
        options={[
          { key: MemberDayType.Monthly as MemberDayType, title: t('monthlyLoyaltyDays') },
          { key: MemberDayType.Weekly, title: t('weeklyLoyaltyDays') },
        ]}
        selectedItem={type}
        disable={!editable}
        onValueChanged={(next) => store.setType(next)}
      />
      <View style={styles.days}>
        {all.map((day) => {
          const isChosen = days.includes(day);
          return (
            <View key={day} style={styles.cell}>
              <TouchableOpacity
                style={[styles.day, isChosen && styles.chosen]}
                disabled={!editable}
                role="checkbox"
                aria-checked={isChosen}
                onPress={() => store.toggleDay(day)}
              >
                <Text style={[styles.text, isChosen && styles.chosenText]} numberOfLines={1}>
                  {type === MemberDayType.Weekly ? DateUtl.getShortWeek(day) : day}
                </Text>
              </TouchableOpacity>
            </View>
          );
        })}
      </View>
    </AutoRulePage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    days: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      paddingHorizontal: 12,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cell: { width: `${100 / 7}%`, padding: 3 },
    day: {
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 6,
      backgroundColor: colors.qk_primaryFillColor,
    },
    chosen: { backgroundColor: colors.qk_primaryButtonColor },
    text: text.body,
    chosenText: { color: colors.qk_depthBgInfoColor },
  });
}
