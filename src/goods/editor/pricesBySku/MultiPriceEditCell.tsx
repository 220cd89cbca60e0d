import { observer } from 'mobx-react-lite';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../../components/form/NumberField';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { MultiPriceEditStore, PriceItem } from './MultiPriceEditStore';

export const FIXED_WIDTH = 75;
const ROW_HEIGHT = 44;

interface Props {
  /** Left out for the row that fills all colours and sizes. */
  color?: ChosenSpec;
  store: MultiPriceEditStore;
  /** Keeps the colour and the sizes in sight while the prices are scrolled sideways. */
  translationX: Animated.Value;
  itemWidth: number;
  onFocusColumn: (index: number) => void;
}

const nameOf = (spec?: ChosenSpec) => (spec ? spec.codeName || spec.name : t('all'));

/** The prices of one colour: a row for each size, a column for each price. */
export function MultiPriceEditCell(props: Props) {
  const { color, store, translationX, itemWidth, onFocusColumn } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const sizes = color ? store.sizes : [undefined];
  return (
    <View style={styles.block}>
      <Animated.View style={[styles.fixed, { transform: [{ translateX: translationX }] }]}>
        <View style={[styles.name, styles.color]}>
          <Text style={styles.text} numberOfLines={1}>
            {nameOf(color)}
          </Text>
        </View>
        <View>
          {sizes.map((size) => (
            <View key={size?.codeValue ?? 'all'} style={styles.name}>
              <Text style={styles.text} numberOfLines={1}>
                {nameOf(size)}
              </Text>
            </View>
          ))}
        </View>
      </Animated.View>
      <View>
        {sizes.map((size) => (
          <View key={size?.codeValue ?? 'all'} style={styles.row}>
            {store.priceItems.map((priceItem, index) => (
              <View key={priceItem.code} style={[styles.item, { width: itemWidth - 16 }]}>
                <InputItem
                  color={color}
                  size={size}
                  priceItem={priceItem}
                  store={store}
                  onFocus={() => onFocusColumn(index)}
                />
              </View>
            ))}
          </View>
        ))}
      </View>
    </View>
  );
}

interface InputProps {
  color?: ChosenSpec;
  size?: ChosenSpec;
  priceItem: PriceItem;
  store: MultiPriceEditStore;
  onFocus: () => void;
}

/** One price. */
const InputItem = observer(function InputItem(props: InputProps) {
  const { color, size, priceItem, store, onFocus } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isReplaced = color && size && store.isReplaced({ color, size, priceItem });
  return (
    <NumberField
      title={[nameOf(color), color && nameOf(size), priceItem.name].filter(Boolean).join(' ')}
      value={color && size && store.priceOf({ color, size, priceItem })}
      isMoney
      editable={priceItem.editable}
      placeholder={priceItem.editable ? t('inputHintPrefix') : '-'}
      style={[styles.input, isReplaced && styles.replaced]}
      onFocus={onFocus}
      onChange={(price) => store.updatePrice(price, { priceItem, color, size })}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const line = { borderBottomWidth: 1, borderBottomColor: colors.qk_primarySeparatorColor };
  return StyleSheet.create({
    block: { flexDirection: 'row', backgroundColor: colors.qk_secondaryBackgroundColor },
    fixed: {
      zIndex: 1,
      flexDirection: 'row',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: {
      ...line,
      width: FIXED_WIDTH,
      height: ROW_HEIGHT,
      paddingHorizontal: 4,
      alignItems: 'center',
      justifyContent: 'center',
      borderRightWidth: 1,
      borderRightColor: colors.qk_primarySeparatorColor,
    },
    color: { height: 'auto', minHeight: ROW_HEIGHT },
    text: { fontSize: ScreenScale.fontSize(15), color: colors.qk_secondaryInfoColor },
    row: { ...line, height: ROW_HEIGHT, flexDirection: 'row', paddingVertical: 5 },
    item: {
      marginHorizontal: 8,
      borderRadius: 5,
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    input: {
      borderBottomWidth: 0,
      fontSize: ScreenScale.fontSize(13),
      color: colors.qk_primaryInfoColor,
    },
    replaced: { color: colors.qk_primaryColor, fontWeight: '600' },
  });
}
