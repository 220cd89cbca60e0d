import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { BillDeliveryGoodsItemCell } from '../../orders/delivery/BillDeliveryGoodsItemCell';
import { DeliveryNumCell } from '../../orders/delivery/DeliveryNumCell';
import { SaleBillDeliveryStore } from '../../orders/delivery/SaleBillDeliveryStore';
import { Section } from '../Section';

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
});

function openStore() {
  const store = new SaleBillDeliveryStore();
  store.billGoodsDetailInfo = [
    goodsOf(1, 'A1001', '纯棉圆领短袖T恤', 6, 89),
    goodsOf(2, 'B2003', '高腰直筒牛仔裤', 2, 259),
  ];
  return store;
}

const Delivery = observer(function Delivery() {
  const [store] = useState(openStore);
  const [returned, setReturned] = useState(-2);
  return (
    <ScrollView>
      <Section title="销售单货品发货">
        {store.billGoodsDetailInfo.map((item) => [
          <BillDeliveryGoodsItemCell
            key={item.dresCode}
            item={item}
            extIsOpen={item.isOpen}
            onOpenStatusChanged={(isOpen) => store.switchLinesDelivery([item], !isOpen)}
          />,
          item.isOpen ? (
            <DeliveryNumCell
              key={`${item.dresCode} num`}
              title={item.dresName ?? ''}
              num={item.deliveryNum}
              onValueChanged={(num) => {
                if (num > item.unDeliveryNum) return true;
                runInAction(() => {
                  item.deliveryNum = num;
                });
              }}
            />
          ) : null,
        ])}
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
