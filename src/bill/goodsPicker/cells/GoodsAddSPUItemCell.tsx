import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { GoodsItem } from '../../../db/GoodsItem';
import { BillGoodsBaseView } from '../kit/BillGoodsBaseView';
import type { CellProps } from './CellProps';
import { CountBadges } from './CountBadges';
import { GoodsAddSPUPriceItem, GoodsStock, GoodsTag } from './GoodsFacts';
import { PickerActionsContext } from './PickerActions';

/** One style. A tap opens its colours and sizes. */
export const GoodsAddSPUItemCell = observer(function GoodsAddSPUItemCell({
  goodsItem,
  store,
}: CellProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { openStyle } = useContext(PickerActionsContext);
  const facts = { goodsItem, store };
  const open = () => openStyle(goodsItem);
  return (
    <View style={styles.cell}>
      <TouchableOpacity accessible={false} focusable={false} onPress={open}>
        <BillGoodsBaseView
          onBasicItemClick={open}
          goodsItem={GoodsItem.copy(goodsItem, {
            vxDocCaptions: store.realImagesMap.get(String(goodsItem.tenantSpuId)),
          })}
          renderTitleItem={() => <GoodsTag {...facts} />}
          renderImageCover={() => <CountBadges {...facts} />}
          renderBottomItem={() => (
            <>
              <GoodsAddSPUPriceItem {...facts} />
              <GoodsStock {...facts} />
            </>
          )}
          renderRightItem={() => (
            <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
          )}
        />
      </TouchableOpacity>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    cell: {
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
  });
}
