import { observer } from 'mobx-react-lite';
import { FormEditorBaseCell1 } from '../../../components/form/FormEditorBaseCell1';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { SalePayingStore } from '../SalePayingStore';

export interface GiftCouponsProps extends Pick<ScreenProps, 'navigation'> {
  payingStore: SalePayingStore;
}

/** How many coupons the customer gets for the sale, or got when it was first saved; a tap shows them. */
export const GiftCouponsRow = observer(function GiftCouponsRow(props: GiftCouponsProps) {
  const { payingStore, navigation } = props;
  const { giftCoupons, givenCoupons } = payingStore;
  const coupons = [...giftCoupons, ...givenCoupons];
  if (!coupons.length) return null;
  return (
    <FormEditorBaseCell1
      title={payingStore.couponsTitle}
      onPress={() => navigation.navigate('CoupleCouponScreenV2', { coupons })}
    />
  );
});
