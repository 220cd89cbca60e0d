import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Stepper } from '../../../components/form/Stepper';
import { Toast } from '../../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { SumField } from '../../grid/SumField';
import type { BillGroupGoodsAddStore, SpecItem } from './BillGroupGoodsAddStore';

interface Props {
  store: BillGroupGoodsAddStore;
  sizeItem: SpecItem;
}

/** One size in the chosen colours: what there is, and how many are wanted. */
export const ColorSizeAddGoodsCell = observer(function ColorSizeAddGoodsCell(props: Props) {
  const { store, sizeItem } = props;
  const { selectedColorCodes: colorCodes, inventory } = store;
  const styles = withPropsStyles(useTheme(), getStyles);

  const nums = colorCodes.map((color) => store.details.get(`${color}_${sizeItem.codeValue}`)?.num);
  const former = useRef(nums);

  function change(apply: () => void) {
    if (colorCodes.length) apply();
    else Toast.show(t('chooseColorFirst'));
  }

  return (
    <View style={styles.row}>
      <Text style={styles.cell}>{sizeItem.codeName}</Text>
      <Text style={styles.cell}>
        {colorCodes.length ? store.calInvNum(colorCodes, inventory, sizeItem) : '--'}
      </Text>
      <View style={styles.entry}>
        <SumField
          title={sizeItem.codeName}
          value={store.calSizeSelNum({ colorCodes, sizeItem })}
          nums={nums}
          emptyToZero
          style={styles.field}
          onFocus={() => {
            former.current = nums;
          }}
          onType={(num) => store.changeNum(sizeItem, num)}
          onClear={() => store.restoreNums(sizeItem, former.current)}
          onChange={(num) => change(() => store.changeNum(sizeItem, num))}
        />
        <Stepper
          title={sizeItem.codeName}
          onValueChange={(step) => change(() => store.stepNum(sizeItem, step))}
        />
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 15,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cell: {
      ...texts(theme).body,
      flex: 1,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    entry: {
      flex: 5,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 10,
    },
    field: { width: 64, flexShrink: 0 },
  });
}
