/*
 * Draws one style as a row: a wide area that ticks it and, if a callback is given, an arrow that
 * leads to its details. The tick is read from the store while drawing and changed through the
 * store on a tap, so the row has no state of its own. That lets the same style appear in the list
 * and among the ticked goods with the same tick.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import type { GoodsRow } from '../../goods/GoodsRow';
import type { WarehouseStore } from './WarehouseStore';

interface Props {
  store: WarehouseStore;
  item: GoodsRow;
  /**
   * Without it the row has no arrow, as among the ticked goods, where a row can just be ticked or
   * unticked.
   */
  onQueryDetails?: () => void;
}

/**
 * Serves for the picture that is asked for as well as for the one drawn.
 */
const PICTURE_SIZE = 70;

/** A style that can be ticked: a tick draws only its own row again. */
export const WarehouseCell = observer(function WarehouseCell(props: Props) {
  const { store, item, onQueryDetails } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // `docId` can name several pictures, separated by commas: of 'p1,p2' the row shows 'p1'. The
  // defaults keep a row without a picture or stock drawable, since `split` needs a string. `flag`
  // has no default, and as it is compared with 0 strictly, a row that lacks it isn't marked as
  // stopped.
  const { name, code, docId = '', invNum = 0, flag, matchedTokens, vxCaption } = item;
  // Has to be read in this render, which is what makes the row follow its tick.
  const isTicked = store.ticked.has(item);
  // The arrow stands beside the checkbox and not inside it, so that a tap on it doesn't tick the
  // style as well. The label has name and code, which tells styles of the same name apart. The
  // stock is given in the style's own unit, or in the shop's default one if it has none.
  return (
    <View style={styles.row}>
      <TouchableOpacity
        style={styles.main}
        accessibilityRole="checkbox"
        accessibilityLabel={`${name} ${code}`}
        aria-checked={isTicked}
        onPress={() => store.toggle(item)}
      >
        <Tick isOn={isTicked} />
        <KZImageView
          name={name}
          style={styles.picture}
          source={getUrlFromAllByHeight.docURLWithWH(
            docId.split(',')[0],
            PICTURE_SIZE,
            PICTURE_SIZE,
          )}
          userInteractionEnabled={false}
        />
        <View style={styles.texts}>
          <HighlightText
            style={styles.name}
            numberOfLines={1}
            text={name}
            keywords={matchedTokens}
          />
          <HighlightText
            style={styles.code}
            numberOfLines={1}
            text={code}
            keywords={matchedTokens}
          />
          <Text style={styles.code}>
            {`${t('inventory')} `}
            <Text style={styles.num}>
              {inUnits(invNum, vxCaption?.unit || stores.goodPropsStore.defUnit)}
            </Text>
            {flag === 0 ? `  ${t('stopped')}` : ''}
          </Text>
        </View>
      </TouchableOpacity>
      {onQueryDetails ? (
        <Touchable
          hitSlop={14}
          accessibilityRole="button"
          accessibilityLabel={`${name} ${t('GoodsDetailsScreen')}`}
          onPress={onQueryDetails}
        >
          <IconFont name="ic_arrow_10" size={14} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The left padding belongs to `main` and the right one to `row`, so a tap at the very left edge
  // still ticks. With `flex: 1` the ticking area takes all the width that the arrow leaves.
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingRight: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    main: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingLeft: 16,
      paddingVertical: 10,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 8 },
    texts: { flex: 1, gap: 5 },
    name: { ...text.value, fontWeight: '500' },
    code: text.note,
    num: { ...text.body, fontWeight: '600' },
  });
}
