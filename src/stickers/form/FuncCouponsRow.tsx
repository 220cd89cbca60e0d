import { useNavigation } from '@react-navigation/native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { t } from '../../core/texts/i18n';
import type { Coupon } from '../../marketing/coupons/Coupon';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { FuncRowProps } from './FuncFormItem';

/** The coupons that customers get: a tap leads to them. */
export function FuncCouponsRow({ formItem, onChange }: FuncRowProps<Coupon[]>) {
  const { title, value: coupons = [] } = formItem;
  const navigation = useNavigation<ScreenProps['navigation']>();
  return (
    <FormEditorCell
      title={title}
      value={coupons.length ? t('stickerCouponsChosen', { count: coupons.length }) : ''}
      placeholder={t('pleaseSelect')}
      onPress={() => navigation.navigate('PasterCouponsScreen', { coupons, onConfirm: onChange })}
    />
  );
}
