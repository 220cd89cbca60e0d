import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { mentionError } from '../../components/popup/mentionError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stepped } from '../../core/numbers/stepped';
import { t } from '../../core/texts/i18n';
import type { ChosenSpec } from '../specs/ColorSizeStore';
import type { BatchAddGoodsStore, SkuRow } from './BatchAddGoodsStore';
import { stockKey } from './batchAddProps';

interface Props {
  store: BatchAddGoodsStore;
  row: SkuRow;
}

const nameOf = ({ codeName, name }: ChosenSpec) => codeName || name;

/** How many pieces there are of one colour and size. It reads its own number only. */
export const GoodsSpecCell = observer(function GoodsSpecCell({ store, row }: Props) {
  const { uniqueId, spec1, spec2, showSpec1Name, isLast } = row;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const key = stockKey(spec1, spec2);
  const num = store.numOf(uniqueId, key);
  const title = `${nameOf(spec1)} ${nameOf(spec2)}`;

  /** The size goes from all colours; pieces that were counted aren't dropped unasked. */
  async function remove() {
    const others = (store.spec1.get(uniqueId) ?? []).filter(
      (color) => color !== spec1 && store.numOf(uniqueId, stockKey(color, spec2)),
    );
    const message = t('removeSizeOfAll', { size: nameOf(spec2) });
    const isSure = !others.length || (await asyncConfirmAlert({ message, showCancelBtn: true }));
    if (isSure) store.removeSKU(uniqueId, spec2.codeValue);
  }

  return (
    <View style={[styles.row, isLast && styles.last]}>
      <Text style={styles.color} numberOfLines={1}>
        {showSpec1Name ? nameOf(spec1) : ''}
      </Text>
      <Text style={styles.size} numberOfLines={1}>
        {nameOf(spec2)}
      </Text>
      <NumberField
        title={title}
        value={num}
        emptyToZero
        placeholder="0"
        negativeEnable={store.negativeStockable}
        style={styles.field}
        onChange={(typed) => store.setNum(uniqueId, key, typed)}
      />
      <Stepper
        title={title}
        num={num}
        onValueChange={(step) => {
          try {
            store.setNum(uniqueId, key, stepped(num ?? 0, step));
          } catch (error) {
            mentionError(error);
          }
        }}
      />
      <Touchable
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={`${t('delete')} ${title}`}
        onPress={remove}
      >
        <IconFont name="ic_close" size={14} color={colors.qk_primaryColor} />
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 46,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      marginHorizontal: 12,
      paddingHorizontal: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    last: { borderBottomLeftRadius: 14, borderBottomRightRadius: 14 },
    color: { ...text.value, flex: 1 },
    size: { ...text.note, flex: 1 },
    field: { width: 56 },
  });
}
