import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { unitText } from '../../core/texts/unitText';
import { FittingText } from '../../platform/FittingText';

export interface FigureItem {
  title: string;
  /** 0 when there is none. */
  num?: number | string;
  unit?: string;
  tapHandler?: () => void;
}

interface Props extends FigureItem {
  showsNumbers: boolean;
  /** The one figure that a card is about. */
  isMain?: boolean;
  /** It stands above others: a title of two lines takes nothing from its figure. */
  isStacked?: boolean;
}

/** A figure with what it means above it and its unit behind it. */
export const CellTextItem = observer(function CellTextItem(props: Props) {
  const { title, num, unit, tapHandler, showsNumbers, isMain, isStacked } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const known = stores.homeFigures.isUnknown ? UNKNOWN_SUM : figureText(num);
  const text = showsNumbers ? known : HIDDEN;
  const content = (
    <>
      <Text style={styles.title}>{title}</Text>
      <FittingText style={[styles.number, isMain && styles.main]}>
        {text}
        {unit ? <Text style={styles.unit}> {unitText(num, unit)}</Text> : null}
      </FittingText>
    </>
  );
  const style = [styles.item, isStacked && styles.stackedItem];
  if (!tapHandler) return <View style={style}>{content}</View>;
  return (
    <TouchableOpacity role="button" aria-label={title} style={style} onPress={tapHandler}>
      {content}
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  return StyleSheet.create({
    item: { flex: 1, minWidth: 0, gap: 4 },
    stackedItem: { flexGrow: 0, flexShrink: 0, flexBasis: 'auto' },
    title: roles.note,
    number: {
      fontSize: ScreenScale.fontSize(20),
      fontWeight: '600',
      fontVariant: ['tabular-nums'],
      color: colors.qk_primaryInfoColor,
    },
    main: { fontSize: ScreenScale.fontSize(30) },
    unit: { ...roles.caption, fontWeight: '400' },
  });
}
