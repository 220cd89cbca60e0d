/*
 * Shows the date controls of the statistics pages together, each working on sample state. The
 * period, quick date and range controls are controlled: a change goes into state and comes back as
 * the new value. The calendar at the end gets empty callbacks, so confirming it changes nothing
 * here.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { CalendarView } from '../../statistics/dates/CalendarView';
import { DateChooseView } from '../../statistics/dates/DateChooseView';
import { type DateRange, DateRangePicker } from '../../statistics/dates/DateRangePicker';
import type { PeriodChange } from '../../statistics/dates/DiaryTopView';
import { QuickDateBar } from '../../statistics/dates/QuickDateBar';
import { QuickDateRangeType } from '../../statistics/dates/QuickDateRangeType';
import { DateChooseMode } from '../../statistics/statisticsConstants';

/**
 * Start and end are equal, which makes the range a single day. It is spread into two states that
 * add their own mode or type.
 */
const day = { startDate: '2026-03-05', endDate: '2026-03-05' };
const SHOPS = [
  { key: '1', name: '人民路店' },
  { key: '2', name: '超长名称的万象城购物中心旗舰店' },
];

const nothing = () => {};

export default function Dates() {
  const [period, setPeriod] = useState<PeriodChange>({ ...day, mode: DateChooseMode.day });
  const [quick, setQuick] = useState({ ...day, type: QuickDateRangeType.day });
  const [range, setRange] = useState<DateRange>();
  // Kept as one string. A choice may be a single key or a list, so it is wrapped, flattened and
  // joined: '1' stays '1', and ['1', '2'] becomes '1,2'.
  const [shops, setShops] = useState('-1');
  // Index 0 starts selected because !0 is true. A later choice rebuilds the list so that just the
  // chosen index is selected.
  const [sorts, setSorts] = useState(
    ['货品利润', '门店利润'].map((name, index) => ({ name, selected: !index })),
  );
  return (
    <View style={{ gap: 16 }}>
      <DateChooseView
        dateParam={period}
        shopItems={SHOPS}
        selectedShopIds={shops}
        sortTypeItems={sorts}
        onShopChooseChanged={(choice) => setShops([choice].flat().join())}
        onSortTypeChooseChange={(chosen) =>
          setSorts(sorts.map((sort, index) => ({ ...sort, selected: index === chosen })))
        }
        onShowFilter={nothing}
        dateDidChanged={setPeriod}
      />
      <QuickDateBar value={quick} onChange={setQuick} />
      <DateRangePicker value={range} onOk={setRange} />
      <CalendarView showByMonth onConfirm={nothing} onCancel={nothing} />
    </View>
  );
}
