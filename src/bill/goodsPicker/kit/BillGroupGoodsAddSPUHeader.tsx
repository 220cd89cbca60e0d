import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { plus } from '../../../core/numbers/DecimalMath';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import { unitText } from '../../../core/texts/unitText';
import { BillGoodsBaseView } from './BillGoodsBaseView';
import { useBillEditStore } from './BillStoreContext';
import type { KitGoods } from './KitGoods';

interface Props extends ComponentProps<typeof BillGoodsBaseView> {
  goodsItem: KitGoods;
}

/** The style whose colours and sizes are chosen, with what there is of it. */
export const BillGroupGoodsAddSPUHeader = observer(function BillGroupGoodsAddSPUHeader(
  props: Props,
) {
  const { tenantSpuId, unitName } = props.goodsItem;
  const styles = withPropsStyles(useTheme(), getStyles);
  const stock = useBillEditStore().inventory.get(String(tenantSpuId));
  const num = stock?.length ? plus(0, ...stock.map(({ stockNum }) => stockNum)) : undefined;
  return (
    <BillGoodsBaseView
      {...props}
      renderBottomItem={() => (
        <Text style={styles.stock}>
          {`${t('inventory')}:`}
          <Text style={styles.figure}>{num}</Text>
          {spaced('', unitText(num, unitName))}
        </Text>
      )}
    />
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    stock: texts(theme).body,
    figure: { color: theme.colors.qk_primaryInfoColor },
  });
}
