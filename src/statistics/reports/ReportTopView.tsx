import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useNewDay } from '../../components/filter/useNewDay';
import { DiaryTopView, type PeriodChange } from '../dates/DiaryTopView';
import type { ReportScopeStore } from '../ReportScopeStore';
import { DateChooseMode } from '../statisticsConstants';

interface Props {
  store: ReportScopeStore;
  /** Other days or shops were chosen. */
  onChange: () => void;
  /** One shop or all of them. */
  isOneShop?: boolean;
  /** Takes the days over, where that means more than the days. */
  onPeriod?: (change: PeriodChange) => void;
}

/** Chooses the days and shops of a report's store. */
export const ReportTopView = observer(function ReportTopView(props: Props) {
  const { store, onChange, isOneShop } = props;

  useEffect(() => store.refreshShops(), [store]);

  // A week, a month or a year was chosen.
  const isOfDays = [DateChooseMode.day, DateChooseMode.other].includes(store.dateMode);
  useNewDay({ start: store.startDate, end: isOfDays ? store.endDate : '' }, (startDate, endDate) =>
    change(() => (props.onPeriod ?? takePeriod)({ startDate, endDate, mode: store.dateMode })),
  );

  function takePeriod({ startDate, endDate, mode }: PeriodChange) {
    store.setDate(startDate, endDate);
    store.setDateMode(mode);
  }

  function change(apply: () => void) {
    runInAction(apply);
    onChange();
  }
  return (
    <DiaryTopView
      mode={store.dateMode}
      startDate={store.startDate}
      endDate={store.endDate}
      shopItems={store.shopItems}
      selectedShopIds={store.selectedShopIds}
      enableMultiSelectShop={!isOneShop}
      onShopChooseChanged={(choice) => change(() => store.setShops(choice))}
      dateDidChanged={(period) => change(() => (props.onPeriod ?? takePeriod)(period))}
    />
  );
});
