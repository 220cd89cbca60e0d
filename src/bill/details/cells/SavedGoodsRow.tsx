import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { GoodsKZImageView } from '../../../components/picture/GoodsKZImageView';
import { goodsPicture } from '../../../components/picture/goodsPicture';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { variantText } from '../../../core/texts/variantText';
import { type LineMark, LineMarks } from '../../cells/LineMarks';
import type { BillFullLine } from '../BillFullRecord';

const PICTURE = 50;

interface Props {
  line: Pick<
    BillFullLine,
    'dresName' | 'dresCode' | 'docId' | 'vxDocCaptions' | 'vxCaption' | 'shopSpuFlag' | 'rem'
  >;
  /** The goods' amount, or the most important figure; below it stands the other one. */
  figure: string;
  note?: string;
  mark?: LineMark;
  /** The row stands for the whole style, and its lines can be unfolded. */
  isStyle?: boolean;
  isOpen?: boolean;
  /** Stands below its style, which has the picture. */
  isNested?: boolean;
  onPress?: () => void;
}

/** Goods of a saved bill: a style, or one colour and size of it. */
export function SavedGoodsRow(props: Props) {
  const { line, figure, note, mark, isStyle, isOpen, isNested, onPress } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { dresName, dresCode, vxCaption, shopSpuFlag, rem } = line;
  const specs = variantText(vxCaption?.colorId, vxCaption?.sizeId);
  return (
    <TouchableOpacity
      style={[styles.row, isNested && styles.nested]}
      accessibilityRole="button"
      aria-expanded={isStyle ? isOpen : undefined}
      disabled={!onPress}
      onPress={onPress}
    >
      {isNested ? null : (
        <GoodsKZImageView
          name={dresName}
          shopSpuFlag={shopSpuFlag}
          style={styles.picture}
          {...goodsPicture(line, PICTURE)}
        />
      )}
      <View style={styles.main}>
        {isNested ? null : (
          <Text style={styles.name} numberOfLines={1}>
            {dresName}
          </Text>
        )}
        <View style={styles.what}>
          {mark ? <LineMarks marks={[mark]} /> : null}
          <Text style={isNested ? styles.spec : styles.note} numberOfLines={2}>
            {isNested ? specs : [dresCode, isStyle ? '' : specs].filter(Boolean).join(' · ')}
          </Text>
        </View>
        {rem && !isStyle ? <Text style={styles.rem}>{rem}</Text> : null}
      </View>
      <View style={[styles.figures, isNested && styles.inline]}>
        {note && isNested ? <Text style={styles.note}>{note}</Text> : null}
        <Text style={styles.figure}>{figure}</Text>
        {!isNested && (isStyle || note) ? (
          <View style={styles.below}>
            {isStyle ? (
              <IconFont
                name="ic_arrow_10"
                size={10}
                color={colors.qk_tertiaryInfoColor}
                style={isOpen ? styles.up : styles.down}
              />
            ) : null}
            {note ? <Text style={styles.note}>{note}</Text> : null}
          </View>
        ) : null}
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 66,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    nested: { minHeight: 44, paddingLeft: 76 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    main: { flex: 1, minWidth: 72, gap: 4 },
    name: text.value,
    what: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    spec: { ...text.body, flexShrink: 1 },
    note: { ...text.note, flexShrink: 1 },
    rem: { ...text.caption, color: colors.qk_orangeColor },
    figures: { alignItems: 'flex-end', gap: 4 },
    // With enlarged letters they stand below each other.
    inline: {
      flexShrink: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'baseline',
      justifyContent: 'flex-end',
      columnGap: 12,
    },
    below: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    figure: { ...text.value, fontWeight: '500' },
    up: { transform: [{ rotate: '-90deg' }] },
    down: { transform: [{ rotate: '90deg' }] },
  });
}
