/*
 * Lets goods of a sample sale be handed over, without a saved bill. The store holds the two goods
 * and the quantities; the item rows and the button work on that same store, and observer draws the
 * page again when what it reads there changes. A second section tries a quantity cell limited to
 * negative numbers, with its own local state.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DeliveryGoodsItem } from '../../orders/delivery/DeliveryGoodsItem';
import { DeliveryNumCell } from '../../orders/delivery/DeliveryNumCell';
import { SaleBillDeliveryStore } from '../../orders/delivery/SaleBillDeliveryStore';
import { Section } from '../Section';

/**
 * Builds a line on which nothing is delivered yet, so the open quantity equals num. The single sku
 * repeats the ids and quantities of its parent and has to agree with them. Six pieces at 89 give
 * money 534.
 */
const goodsOf = (id: number, dresCode: string, dresName: string, num: number, price: number) => ({
  id,
  tenantSpuId: id,
  colorId: 1,
  sizeId: 1,
  dresCode,
  dresName,
  num,
  price,
  realPrice: price,
  money: num * price,
  providerName: '杭州云裳服饰',
  unDeliveryNum: num,
  deliveryNum: 0,
  isOpen: false,
  skus: [
    {
      tenantSpuId: id,
      colorId: 1,
      sizeId: 1,
      specs: '白色 / M',
      unDeliveryNum: num,
      deliveryNum: 0,
    },
  ],
});

/**
 * Passed to useState as a function, so the store is filled once and delivered quantities are not
 * reset by a re-render.
 */
function openStore() {
  const store = new SaleBillDeliveryStore(0);
  store.billGoodsDetailInfo = [
    goodsOf(1, 'A1001', '纯棉圆领短袖T恤', 6, 89),
    goodsOf(2, 'B2003', '高腰直筒牛仔裤', 2, 259),
  ];
  return store;
}

const Delivery = observer(function Delivery() {
  const [store] = useState(openStore);
  // Starts below zero to suit the onlyNegative cell it is given to.
  const [returned, setReturned] = useState(-2);
  return (
    <ScrollView>
      <Section title="销售单顾客取货">
        {store.billGoodsDetailInfo.map((item) => (
          <DeliveryGoodsItem key={item.dresCode} store={store} item={item} />
        ))}
        <ConfirmButton
          text={store.haveDeliveryAll ? '全部取消' : '全部发货'}
          onPress={() => store.switchDeliverAll()}
        />
      </Section>
      <Section title="只能填负数">
        <DeliveryNumCell
          title="退货数量"
          num={returned}
          onlyNegative
          onValueChanged={setReturned}
        />
      </Section>
      <CustomKeyboardToolbar />
    </ScrollView>
  );
});

export default Delivery;
