import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import type { GoodsItem } from '../../../db/GoodsItem';

/** Opens the details of the goods, from which they can be edited. */
export function useBillGoodsEditableDetail(goodsItem: GoodsItem) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  return useCallback(
    ({ tenantSpuId, spuID, imageURL } = goodsItem) =>
      navigation.navigate('GoodsDetailsScreen', {
        type: 'check',
        goodsId: tenantSpuId || spuID,
        imageURL,
        disabledEdit: false,
      }),
    [goodsItem, navigation],
  );
}
