import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import type { GoodsItem } from '../../db/GoodsItem';
import {
  type StrideShopStockHandle,
  StrideShopStockPopup,
} from '../goodsRecords/StrideShopStockPopup';
import { StrideShopStockStore } from '../goodsRecords/StrideShopStockStore';

interface Props {
  goodsItem: GoodsItem;
  style: StyleProp<TextStyle>;
  /** What this shop has. */
  text: string;
}

/** The stock of goods, from which a tap leads to that of other shops. */
export const OtherShopStock = observer(function OtherShopStock(props: Props) {
  const { goodsItem, style, text } = props;
  const popup = useRef<StrideShopStockHandle>(null);
  if (!StrideShopStockStore.isOffered) return <Text style={style}>{text}</Text>;
  return (
    <>
      <Touchable
        hitSlop={8}
        accessibilityRole="button"
        onPress={() => popup.current?.show(goodsItem)}
      >
        <Text style={[style, styles.link]}>{text}</Text>
      </Touchable>
      <StrideShopStockPopup ref={popup} />
    </>
  );
});

const styles = StyleSheet.create({ link: { textDecorationLine: 'underline' } });
