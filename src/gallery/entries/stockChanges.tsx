/*
 * Shows the cells of a stock history with fixed data: a date range, two bills and two SKUs.
 * Pressing the range or a bill only shows a toast.
 */
import { View } from 'react-native';
import { Toast } from '../../components/popup/Toast';
import { DateItemView } from '../../goods/editor/stock/DateItemView';
import { SKUCell } from '../../goods/editor/stock/SKUCell';
import { SPUCell } from '../../goods/editor/stock/SPUCell';

/**
 * Newest first, and the figures fit together: the purchase leaves 20 pieces, then the sale of 3
 * leaves 17. Here the sign of `num` gives the direction.
 */
const bills = [
  { billNo: 'XS2612220012', tag: '销售', num: -3, remainNum: 17, bizDate: '2026-12-22' },
  { billNo: 'CG2612210003', tag: '采购', num: 20, remainNum: 20, bizDate: '2026-12-21' },
];
/**
 * Unlike in the bills, `num` is positive in both rows, and only `inOutType` differs. The colour is
 * the React key below, so it must not repeat.
 */
const skus = [
  { colorCaption: '黑色', sizeCaption: 'M', inOutType: 1, num: 3, remainNum: 5 },
  { colorCaption: '米白色', sizeCaption: 'XL', inOutType: 2, num: 3, remainNum: 12 },
];

export default function StockChanges() {
  return (
    <View style={{ padding: 12 }}>
      <DateItemView
        startDate="2026-12-01"
        endDate="2026-12-22"
        onPress={() => Toast.show('选择日期')}
      />
      {bills.map((bill) => (
        <SPUCell key={bill.billNo} item={bill} onPress={() => Toast.show(bill.billNo)} />
      ))}
      {skus.map((sku) => (
        <SKUCell key={sku.colorCaption} item={sku} />
      ))}
    </View>
  );
}
