import { observer } from 'mobx-react-lite';
import { Text } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { GoodsItem } from '../../db/GoodsItem';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { heldPriceNote } from './goodsPrice';

interface Props {
  bill: PickerEditorStore;
  goodsItem: GoodsItem;
  num?: number;
}

/** Below a price that can't be typed over: what it takes to do so. */
export const HeldPriceHint = observer(function HeldPriceHint({ bill, goodsItem, num }: Props) {
  const { note } = texts(useTheme());
  const text = heldPriceNote(bill, goodsItem, num);
  if (!text) return null;
  return <Text style={[note, { paddingHorizontal: 20, paddingVertical: 8 }]}>{text}</Text>;
});
