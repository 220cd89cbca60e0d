import { useState } from 'react';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponApi } from '../CouponApi';
import { CouponFiguresPage, type FigureColumn } from './CouponFiguresPage';
import { CouponFiguresStore } from './CouponFiguresStore';
import type { CouponHolder } from './couponFigures';

const COLUMNS: FigureColumn<CouponHolder>[] = [
  { key: 'couponNum', title: 'sendNum', text: ({ couponNum }) => couponNum },
  { key: 'usedQuantity', title: 'used', text: ({ usedQuantity }) => usedQuantity },
  { key: 'validQuantity', title: 'effectiveNum', text: ({ validQuantity }) => validQuantity },
];

/** Who got coupons, or a certain one, and what became of them. */
export function CouponsCustAnalyzeScreen(props: ScreenProps<{ couponId?: number }>) {
  const { navigation, route } = props;
  const { couponId } = route.params ?? {};
  const [store] = useState(
    () => new CouponFiguresStore(CouponApi.listHolders, 'couponNum', couponId),
  );
  const openRecords = () => navigation.navigate('IssuanceRecordScreen', { couponId });
  return (
    <CouponFiguresPage
      title={t('couponHolders')}
      action={couponId ? { text: t('issuanceRecords'), onPress: openRecords } : undefined}
      store={store}
      hint={t('searchCusByNameOrPhone')}
      subject={t('customer')}
      name={({ name }) => name}
      columns={COLUMNS}
      onPress={({ id }) => navigation.navigate('CustomerCouponsScreen', { custId: id })}
    />
  );
}
