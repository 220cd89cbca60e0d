import dayjs from 'dayjs';
import { useState } from 'react';
import { shopNow } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { TabsView } from '../filter/TabsView';
import { DateTimePickerView, withinLimits } from './DateTimeWheel';
import { LunarDatePickerView } from './LunarDatePickerView';
import { type LunarDate, lunarCalendar } from './lunarCalendar';
import { PickerSheet } from './PickerSheet';

export interface DatePickerViewProps {
  value?: Date;
  minDate?: Date;
  maxDate?: Date;
  title?: string;
  /** Offers the lunar calendar too, where people use it. */
  containLunar?: boolean;
  /** Begins with it. */
  startsLunar?: boolean;
}

interface Props extends DatePickerViewProps {
  /** A date that was chosen in the lunar calendar comes with its lunar reading. */
  onOk: (date: Date, lunar?: LunarDate) => void;
  onDismiss: () => void;
}

/** The panel in which a day is chosen. */
export function DatePickerView(props: Props) {
  const { value = shopNow(), containLunar, startsLunar = false, title } = props;
  const { onOk, onDismiss, minDate, maxDate } = props;
  const [date, setDate] = useState(() =>
    withinLimits(dayjs(value), minDate, maxDate).startOf('day').toDate(),
  );
  const [isLunar, setIsLunar] = useState(startsLunar);
  const calendars = [
    { key: 'solar', item: { title: t('solarCalendar') } },
    { key: 'lunar', item: { title: t('lunarCalendar') } },
  ];
  return (
    <PickerSheet
      title={title || t('selectDate')}
      leftText={t('cancel')}
      rightText={t('confirm')}
      onLeft={onDismiss}
      onRight={() => onOk(date, isLunar ? lunarCalendar.fromSolar(date) : undefined)}
    >
      {containLunar && (startsLunar || stores.commonStore.isChinese) ? (
        <TabsView
          items={calendars}
          activeItemIndex={isLunar ? 1 : 0}
          onTabItemClick={(index) => setIsLunar(index === 1)}
        />
      ) : null}
      {isLunar ? (
        <LunarDatePickerView
          value={date}
          maxDate={maxDate}
          onChange={(lunar) => setDate(lunarCalendar.toSolar(lunar))}
        />
      ) : (
        <DateTimePickerView
          mode="date"
          value={date}
          minDate={minDate}
          maxDate={maxDate}
          onChange={setDate}
        />
      )}
    </PickerSheet>
  );
}
