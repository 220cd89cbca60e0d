import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { HighlightText } from '../components/form/HighlightText';
import { Touchable } from '../components/form/Touchable';
import { goodsPicture, type PicturedGoods } from '../components/picture/goodsPicture';
import { KZImageView } from '../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { captioned } from '../core/texts/punctuation';

const PICTURE = 80;

export interface Figure {
  /** By which the list can be sorted. */
  key?: string;
  title: string;
  value: string | number;
  /** Opens what the number is made of. */
  onPress?: () => void;
}

interface ListedGoods extends PicturedGoods {
  name?: string;
  code?: string | number;
  /** The words by which they were found. */
  matchedTokens?: string[];
}

interface Props {
  item: ListedGoods;
  figures: readonly Figure[];
  /** Those below the goods, across the whole row. */
  more?: readonly Figure[];
  sortedBy?: string;
  keyword?: string;
  /** Between the code and the figures, such as colour and size. */
  spec?: string;
  onPress?: () => void;
  /** Stands before the picture, such as a tick. */
  before?: ReactNode;
  /** Stands behind the name. */
  link?: ReactNode;
  /** Stands below all that. */
  children?: ReactNode;
}

/** Goods of a list about stock and sales: picture, name and code, and the figures in pairs. */
export function GoodsFiguresRow(props: Props) {
  const { item, figures, more = [], sortedBy, spec, onPress } = props;
  const sought = { keyword: props.keyword, keywords: item.matchedTokens };
  const styles = withPropsStyles(useTheme(), getStyles);

  const cells = (shown: readonly Figure[]) =>
    shown.map(({ key, title, value, onPress: open }) => (
      <Touchable
        key={title}
        style={styles.figure}
        role={open ? 'button' : undefined}
        disabled={!open}
        onPress={open}
      >
        <Text style={styles.note}>{captioned(title).trimEnd()}</Text>
        <Text
          style={[styles.value, key && key === sortedBy && styles.sorted, open && styles.opens]}
        >
          {value}
        </Text>
      </Touchable>
    ));

  return (
    <View style={styles.row}>
      <View style={styles.goods}>
        {props.before}
        <KZImageView name={item.name} style={styles.picture} {...goodsPicture(item, PICTURE)} />
        <View style={styles.texts}>
          <View style={styles.head}>
            <Touchable
              role="button"
              hitSlop={10}
              style={styles.title}
              disabled={!onPress}
              onPress={onPress}
            >
              <HighlightText style={styles.name} text={item.name} {...sought} numberOfLines={1} />
            </Touchable>
            {props.link}
          </View>
          <HighlightText
            style={styles.note}
            text={String(item.code ?? '')}
            {...sought}
            numberOfLines={1}
          />
          {spec ? <Text style={styles.spec}>{spec}</Text> : null}
          <View style={styles.figures}>{cells(figures)}</View>
        </View>
      </View>
      {more.length ? <View style={[styles.figures, styles.more]}>{cells(more)}</View> : null}
      {props.children}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { padding: 12, gap: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    goods: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    texts: { flex: 1, gap: 4 },
    head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { flex: 1 },
    name: text.label,
    note: text.caption,
    figure: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'baseline',
      columnGap: 3,
      flexBasis: '47%',
      flexGrow: 1,
    },
    figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, rowGap: 4 },
    more: {
      padding: 10,
      borderRadius: 6,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    spec: text.body,
    value: { ...text.caption, color: colors.qk_primaryInfoColor },
    opens: { textDecorationLine: 'underline' },
    sorted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
