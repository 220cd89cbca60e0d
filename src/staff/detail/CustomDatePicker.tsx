import dayjs from 'dayjs';
import { useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { IconFont } from '../../components/icons/IconFont';
import { SlideModal } from '../../components/picker/SlideModal';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { DateWheels } from './DateWheels';
import { type DateKeyType, DateKeyTypes, dayText, rangeOf } from './dateRanges';

const TITLES: Record<DateKeyType, TextKey> = {
  thisDay: 'today',
  yesterday: 'yesterday',
  lastSevDays: 'lastSevDays',
  lastThirtyDays: 'lastThirtyDays',
  custom: 'customRange',
};

interface Props {
  startDate: string;
  endDate: string;
  defaultKey?: DateKeyType;
  hideTab?: boolean;
  hideImg?: boolean;
  style?: StyleProp<ViewStyle>;
  changeDateAct: (startDate: string, endDate: string, key: DateKeyType) => void;
}

/** A range of days, by a usual one or by its two ends. */
export function CustomDatePicker(props: Props) {
  const { startDate, endDate, defaultKey = 'thisDay', hideTab, hideImg, changeDateAct } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [key, setKey] = useState<DateKeyType>(defaultKey);
  const keys = Object.values(DateKeyTypes);

  function chooseKey(index: number) {
    const chosen = keys[index];
    setKey(chosen);
    const range = rangeOf(chosen);
    if (range) changeDateAct(range[0], range[1], chosen);
  }

  function turn(isStart: boolean) {
    const sheet = SlideModal.show(
      <DateWheels
        value={dayjs(isStart ? startDate : endDate).toDate()}
        onDismiss={() => sheet.close()}
        onOk={(date) => {
          sheet.close();
          const day = dayText(date);
          setKey('custom');
          const other = isStart ? endDate : startDate;
          // A range never runs backwards: the other end comes along.
          const isBackwards = isStart ? day > other : day < other;
          const ends = [day, isBackwards ? day : other] as const;
          changeDateAct(ends[isStart ? 0 : 1], ends[isStart ? 1 : 0], 'custom');
        }}
      />,
      { slideModalType: 'bottom' },
    );
  }

  return (
    <View style={props.style}>
      {hideTab ? null : (
        <TabsView
          items={keys.map((one) => ({ key: one, item: { title: t(TITLES[one]) } }))}
          activeItemIndex={keys.indexOf(key)}
          onTabItemClick={chooseKey}
          tabContainerStyle={styles.tabs}
        />
      )}
      <View style={styles.range}>
        {[true, false].map((isStart) => (
          <TouchableOpacity
            key={String(isStart)}
            style={styles.day}
            accessibilityRole="button"
            accessibilityLabel={t(isStart ? 'startDate' : 'endDate')}
            onPress={() => turn(isStart)}
          >
            <Text style={styles.dayText}>{DateUtl.dateText(isStart ? startDate : endDate)}</Text>
            {hideImg ? null : (
              <IconFont
                name="ic_arrow_10_down"
                size={10}
                color={colors.qk_tertiaryInfoColor}
                style={styles.mark}
              />
            )}
          </TouchableOpacity>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    tabs: { height: 44 * ScreenScale.marginScale() },
    range: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    day: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      marginHorizontal: 5,
      paddingVertical: 6,
      borderRadius: 4,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
    },
    dayText: { ...texts(theme).note, color: colors.qk_primaryInfoColor },
    mark: { position: 'absolute', right: 11 },
  });
}
