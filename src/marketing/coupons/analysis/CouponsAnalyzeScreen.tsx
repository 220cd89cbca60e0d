import { useState } from 'react';
import { percentText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponApi } from '../CouponApi';
import { CouponFiguresPage, type FigureColumn } from './CouponFiguresPage';
import { CouponFiguresStore } from './CouponFiguresStore';
import type { CouponFigures } from './couponFigures';

const COLUMNS: FigureColumn<CouponFigures>[] = [
  { key: 'favorMoney', title: 'favorMoney', text: ({ favorMoney }) => moneyText(favorMoney) },
  { key: 'usedRate', title: 'usedRate', text: ({ usedRate }) => percentText(usedRate) },
  { key: 'expiredRate', title: 'expiredRate', text: ({ expiredRate }) => percentText(expiredRate) },
];

/** What each coupon has cost the shop, and how many are used. */
export function CouponsAnalyzeScreen({ navigation }: ScreenProps) {
  const [store] = useState(() => new CouponFiguresStore(CouponApi.listCouponFigures, 'favorMoney'));
  return (
    <CouponFiguresPage
      title={t('couponAnalysis')}
      store={store}
      hint={t('searchByCoupons')}
      subject={t('coupons')}
      name={({ title }) => title}
      columns={COLUMNS}
      onPress={({ id }) => navigation.navigate('CouponsCustAnalyzeScreen', { couponId: id })}
    />
  );
}
