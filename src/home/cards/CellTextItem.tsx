import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { figureText, fittingSize, HIDDEN_FIGURE } from './figureText';

export interface FigureItem {
  title: string;
  /** 0 when there is none. */
  num?: number | string;
  unit?: string;
  tapHandler?: () => void;
}

interface Props extends FigureItem {
  isShowNumber: boolean;
  /** The one figure that a card is about. */
  isMain?: boolean;
}

/** A figure with what it means above it and its unit behind it. */
export function CellTextItem(props: Props) {
  const { title, num, unit, tapHandler, isShowNumber, isMain } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const text = isShowNumber ? figureText(num) : HIDDEN_FIGURE;
  const fontSize = isMain ? fittingSize(text, 30, 9) : fittingSize(text, 20, 8);
  const content = (
    <>
      <Text style={styles.title}>{title}</Text>
      <Text numberOfLines={1} style={[styles.number, { fontSize, lineHeight: fontSize * 1.3 }]}>
        {text}
        {unit ? <Text style={styles.unit}> {unit}</Text> : null}
      </Text>
    </>
  );
  if (!tapHandler) return <View style={styles.item}>{content}</View>;
  return (
    <TouchableOpacity role="button" aria-label={title} style={styles.item} onPress={tapHandler}>
      {content}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  return StyleSheet.create({
    item: { flex: 1, minWidth: 0, gap: 4 },
    title: roles.note,
    number: {
      fontWeight: '600',
      fontVariant: ['tabular-nums'],
      color: colors.qk_primaryInfoColor,
    },
    unit: { ...roles.caption, fontWeight: '400' },
  });
}
