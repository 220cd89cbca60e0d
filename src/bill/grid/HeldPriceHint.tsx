import { observer } from 'mobx-react-lite';
import { Text } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { waitsForOffer } from './goodsPrice';

interface Props {
  bill: PickerEditorStore;
  goodsItem: GoodsItem;
  num?: number;
}

/** Below a price that an activity holds: what to do to type another one. */
export const HeldPriceHint = observer(function HeldPriceHint({ bill, goodsItem, num }: Props) {
  const { note } = texts(useTheme());
  if (!waitsForOffer(bill, goodsItem, num)) return null;
  return (
    <Text style={[note, { paddingHorizontal: 20, paddingVertical: 8 }]}>
      {t('offerHoldsPrice')}
    </Text>
  );
});
