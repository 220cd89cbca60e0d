import { makeObservable, observableRef } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKeys, type SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { toEdit } from '../shopBills/editShopBill';
import { ShopBillDetails, sumOf } from '../shopBills/ShopBillDetails';
import { useSavedShopBill } from '../shopBills/useSavedShopBill';
import { ASK_STATES } from './ApplyGoodsRecordStore';
import { askBillApi } from './askBillApi';
import type { Requisition } from './Requisition';

const OPEN = 1;

const CHANGES = [
  EventTypes.APPLY_GOODS_BILL_SUCCESS,
  EventTypes.APPLY_GOODS_TO_END_SUCCESS,
  EventTypes.APPLY_GOODS_TO_MOVE_SUCCESS,
];

const OPTIONS = {
  edit: ['edit', IconConfigs.billEditRed],
  end: ['endRequisition', IconConfigs.billInvalid],
  transposition: ['transposition', IconConfigs.billEditRed],
} as const;

type Option = keyof typeof OPTIONS;

/** One requisition, as its sender or the shop that is asked sees it. */
class ApplyGoodsDetailsStore {
  bill?: Requisition = undefined;
  private readonly reads = new NewestRequest();
  private readonly saveKeys = new SaveKeys('requisition');

  constructor(readonly id: number | string) {
    makeObservable(this, { bill: observableRef });
  }

  syncDetail() {
    const request = askBillApi.loadApplyGoodsDetails({
      wrapper: true,
      jsonParam: { id: this.id },
    });
    return this.reads.apply(request, ({ data }) => {
      this.bill = data;
    });
  }

  get seen() {
    return { id: this.id, ver: this.bill?.ver };
  }

  end(seen: SeenRecord) {
    return asSeen(
      () =>
        this.saveKeys.save(seen, 'end', (jsonParam) => askBillApi.applyGoodsToEnd({ jsonParam })),
      () => this.syncDetail(),
    );
  }

  /** Who asked can change it until something was sent; who was asked can answer it. */
  get options(): Option[] {
    const { bill } = this;
    if (bill?.doneFlag !== OPEN) return [];
    const may = (right: string) => PermissionSvc.hasPermission(right);
    const { shopId } = stores.commonStore;
    if (bill.shopId === shopId) {
      if (!may(Features.apply.add)) return [];
      return bill.deliverNum ? ['end'] : ['edit', 'end'];
    }
    const mayAnswer = may(Features.apply.receiveCheck) && may(Features.transferOut.add);
    return bill.targetShopId === shopId && mayAnswer ? ['transposition'] : [];
  }
}

export const ApplyGoodsDetailsScreen = observer(function ApplyGoodsDetailsScreen({
  navigation,
  route,
}: ScreenProps<{ id: number | string }>) {
  const [store] = useState(() => new ApplyGoodsDetailsStore(route.params.id));
  const unread = useSavedShopBill(store, CHANGES);
  const { bill, seen } = store;
  const lines = bill?.billDetails ?? [];
  const vxCaption = bill?.vxCaption ?? {};

  const editable = (requisition: Requisition) =>
    toEdit(requisition, requisition.billDetails ?? [], {
      otherShop: {
        id: requisition.targetShopId,
        name: requisition.vxCaption?.targetShopId ?? '',
      },
      ownerId: requisition.deliver,
      proDate: requisition.bizDate ?? '',
    });

  const actions: Record<Option, () => unknown> = {
    edit: () =>
      bill &&
      navigation.navigate('ApplyGooodsEditor', {
        type: 'edit',
        data: editable(bill),
        async readAnew() {
          await store.syncDetail();
          return store.bill && editable(store.bill);
        },
      }),
    async end() {
      const question = { message: t('isSureEndRequisition'), showCancelBtn: true };
      if (!(await asyncConfirmAlert(question))) return;
      await withLoading(() => store.end(seen));
      EventBus.emit(EventTypes.APPLY_GOODS_TO_END_SUCCESS);
    },
    transposition: () => navigation.navigate('ApplyGoodsTransferScreen', { data: bill }),
  };

  async function select(option: Option) {
    try {
      await actions[option]();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <ShopBillDetails<Option>
      title={t('requisitionDetails')}
      bill={bill}
      unread={unread}
      groups={[
        [
          ['billNo', bill?.billNo],
          ['targetShop', vxCaption.targetShopId],
          ['demandShop', vxCaption.shopId],
          ['operator', vxCaption.deliver],
          ['orderState', t((ASK_STATES[bill?.doneFlag ?? OPEN] ?? ASK_STATES[1]).text)],
        ],
        [
          ['businessTime', bill && DateUtl.dateText(bill.bizDate)],
          ['remark', bill?.rem],
        ],
      ]}
      lines={lines}
      textOf={(some) => ({
        figure: `${t('askedShort')}${sumOf(some, 'commitNum')}`,
        note: `${t('sentShort')}${sumOf(some, 'deliverNum')}`,
      })}
      totalNum={Number(bill?.totalNum) || 0}
      options={store.options.map((type) => {
        const [title, iconConfig] = OPTIONS[type];
        return { type, title: t(title), iconConfig };
      })}
      onSelect={select}
    />
  );
});
