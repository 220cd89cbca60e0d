import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { DatetimePicker } from '../../components/picker/DatetimePicker';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RulePage } from '../coupons/plans/RulePage';
import { useSaveAndClose } from '../useSaveAndClose';
import { FlashGoodsRow } from './FlashGoodsRow';
import type { FlashGoods } from './SecondKillApi';
import { parseFormTime, SecondKillEditStore } from './SecondKillEditStore';

/** A flash sale, set up or changed. */
export const SecondKillEditScreen = observer(function SecondKillEditScreen(
  props: ScreenProps<{ id?: number } | undefined>,
) {
  const { navigation, route } = props;
  const [store] = useState(() => new SecondKillEditStore(route.params?.id));
  const load = useCallback(() => store.load(), [store]);
  const { goodsItem } = store.sale;

  const save = useSaveAndClose(navigation, async () => {
    await store.save();
    EventBus.emit(EventTypes.SECOND_KILL_UPDATE);
  });

  const chooseGoods = () =>
    navigation.navigate('CommonGoodsSelectionScreen', {
      singleSelection: true,
      selectedSpuIds: goodsItem && [goodsItem.tenantSpuId],
      onValueChanged: ([goods]: FlashGoods[]) => goods && store.chooseGoods(goods),
    });

  return (
    <RulePage
      {...{ navigation, route, store, load }}
      title={t('flashSale')}
      footer={<FormFooter text={t('save')} onClick={save} />}
    >
      <GuideBanner title={t('flashSaleIsOnline')} />
      <TimeRow store={store} field="startDate" />
      <TimeRow store={store} field="endDate" />
      <FormRadioCell
        title={t('limitBuy')}
        selectedItem={String(store.sale.limitFlag ?? '0')}
        options={[
          { key: '1', title: t('limitBuy') },
          { key: '0', title: t('notLimitBuy') },
        ]}
        onValueChanged={(flag) => store.set('limitFlag', flag)}
      />
      {store.isLimited ? (
        <FormEditorCell
          type="num"
          onlyInteger
          clearShouldCheckVal
          title={t('limitBuyNum')}
          placeholder={t('pleaseInputLimitBuyNum')}
          value={store.sale.limitNum}
          onValueChange={(text) => {
            const fault = store.setLimitNum(text);
            if (!fault) return;
            AppAlert.alert(t(fault));
            return { errorMessage: t(fault), echoValue: store.sale.limitNum ?? '' };
          }}
        />
      ) : null}
      <FormEditorCell
        title={t('activityGoods')}
        placeholder={t('pleaseSelect')}
        value={goodsItem?.name}
        onPress={chooseGoods}
      />
      {goodsItem ? (
        <FlashGoodsRow
          item={goodsItem}
          execNum={store.sale.execNum}
          stockNum={store.sale.stockNum}
          onExecNumChanged={(price) => store.setPrice(price)}
          onStockNumChanged={(num) => store.set('stockNum', num)}
        />
      ) : null}
    </RulePage>
  );
});

interface TimeProps {
  store: SecondKillEditStore;
  field: 'startDate' | 'endDate';
}

const TimeRow = observer(function TimeRow({ store, field }: TimeProps) {
  const isStart = field === 'startDate';
  const title = t(isStart ? 'startTime' : 'endTime');
  const { startDate: start, endDate: end } = store.sale;
  const first = !isStart && start ? new Date(parseFormTime(start)) : shopNow();
  return (
    <DatetimePicker
      title={title}
      precision="hour"
      value={store.proposed(field)}
      // Only the day is bounded: the hour may lie before it.
      minDate={dayjs(first).startOf('day').toDate()}
      maxDate={isStart && end ? new Date(parseFormTime(end)) : undefined}
      onOk={(date) => {
        const fault = store.setTime(field, date);
        if (fault) Toast.show(t(fault));
      }}
    >
      <FormEditorCell
        showSeparator
        type="dateTime"
        title={title}
        placeholder={t(isStart ? 'selStartTime' : 'selEndTime')}
        value={store.sale[field]?.slice(0, 16)}
      />
    </DatetimePicker>
  );
});
