import { useEffect, useState } from 'react';
import { BillType } from '../../bill/BillType';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { EventBus } from '../../core/events/EventBus';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerApiSvc, type Party } from '../CustomerApiSvc';
import { type CustomerLabel, VipCardApi } from '../card/VipCardApi';
import { TargetType } from '../TargetType';
import { LabelTags } from './PartyRow';

interface Props {
  party: Party;
  targetType: TargetType;
  navigation: ScreenProps['navigation'];
  /** The page was opened to read. */
  disabledEdit?: boolean;
}

const COUPON_VOIDED = 'REFRESH_CUST_STAT';
const LABELS_SAVED = 'SAVE_LABEL_CUSTOMER_EDIT';

/** What else there is about a customer: his coupons and labels, and what he bought and paid. */
export function PartyLinks({ party, targetType, navigation, disabledEdit }: Props) {
  const { id } = party;
  const isSupplier = targetType === TargetType.supplier;
  const [couponCount, setCouponCount] = useState(0);
  const [labels, setLabels] = useState<CustomerLabel[]>([]);

  useEffect(() => {
    if (isSupplier) return;
    const loadCoupons = () =>
      CustomerApiSvc.custValidCouponNum(id).then(setCouponCount, () => undefined);
    const loadLabels = () =>
      VipCardApi.listLabelByCustId({ pageNo: 1, pageSize: 20, jsonParam: { custId: id } }).then(
        ({ data }) => setLabels(data.rows ?? []),
        () => undefined,
      );
    loadCoupons();
    loadLabels();
    EventBus.on(COUPON_VOIDED, loadCoupons);
    EventBus.on(LABELS_SAVED, loadLabels);
    return () => {
      EventBus.off(COUPON_VOIDED, loadCoupons);
      EventBus.off(LABELS_SAVED, loadLabels);
    };
  }, [id, isSupplier]);

  const mayChoose = !disabledEdit && PermissionSvc.hasPermission(Features.customer.add);
  const chooseLabels = () =>
    navigation.push('ChooseCustomerLabel', { customerLabelData: labels, id, flag: true });
  const openBills = () =>
    navigation.push('BillHistoryScreen', {
      billType: isSupplier ? BillType.PURCHASE : BillType.SALE,
      dwxxId: id,
    });
  return (
    <>
      <SeparatorLine height={10} transparent />
      {isSupplier ? null : (
        <>
          <ListViewTextArrowCell
            title={t('coupons')}
            value={couponCount ? t('couponsLeft', { count: couponCount }) : ''}
            tapHandler={() => navigation.push('CustomerCouponsScreen', { custId: id })}
          />
          <ListViewTextArrowCell
            arrowHidden={!mayChoose}
            title={t('customerLabel')}
            accessoryView={<LabelTags labels={labels.map(({ labelName }) => labelName)} />}
            tapHandler={mayChoose ? chooseLabels : undefined}
          />
        </>
      )}
      <ListViewTextArrowCell
        title={t(isSupplier ? 'purchaseHistory' : 'salesHistory')}
        tapHandler={openBills}
      />
      <ListViewTextArrowCell
        title={t('payRecords')}
        tapHandler={() =>
          navigation.push('CustomerPayRecordsScreen', { dwxxId: id, targetType, disabledEdit })
        }
      />
      {isSupplier || PermissionSvc.hasPermission(Features.customer.balanceNote) ? (
        <ListViewTextArrowCell
          title={t('balanceNote')}
          tapHandler={() =>
            navigation.push('BalanceNoteScreen', {
              targetType,
              dwxxData: { id, name: party.userName ?? party.name },
            })
          }
        />
      ) : null}
      {isSupplier ||
      !stores.commonStore.useScore ||
      !PermissionSvc.hasPermission(Features.customer.query) ? null : (
        <ListViewTextArrowCell
          title={t('pointsHistory')}
          tapHandler={() => navigation.push('CustomerScoreScreen', { custId: id, disabledEdit })}
        />
      )}
    </>
  );
}
