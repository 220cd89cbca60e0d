import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { useTheme } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';

export type SortMove = 'top' | 'up' | 'down' | 'bottom';

/** The ways in which an entry moves, each with its picture and the key of its name. */
export const MOVES: [move: SortMove, glyph: IconName, text: TextKey][] = [
  ['top', 'ic_move_top', 'moveTop'],
  ['up', 'ic_move_up', 'moveUp'],
  ['down', 'ic_move_down', 'moveDown'],
  ['bottom', 'ic_move_bottom', 'moveBottom'],
];

interface Props {
  title: string;
  /** The place among the siblings, and their number. */
  index: number;
  max: number;
  onMove: (move: SortMove) => void;
}

/** Arrows that move an entry; where it can't go there is none. */
export function MoveButtons({ title, index, max, onMove }: Props) {
  const { colors } = useTheme();
  const isFirst = index === 0;
  const isLast = index === max - 1;
  const canMove: Record<SortMove, boolean> = {
    top: !isFirst && max > 2,
    up: !isFirst,
    down: !isLast,
    bottom: !isLast && max > 2,
  };
  return (
    <View style={styles.row}>
      {MOVES.map(([move, glyph, text]) =>
        canMove[move] ? (
          <TouchableOpacity
            key={move}
            style={styles.place}
            accessibilityRole="button"
            accessibilityLabel={`${t(text)} ${title}`}
            onPress={() => onMove(move)}
          >
            <IconFont name={glyph} size={18} color={colors.qk_primaryColor} />
          </TouchableOpacity>
        ) : (
          <View key={move} style={styles.place} />
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  place: { width: 36, height: 44, alignItems: 'center', justifyContent: 'center' },
});
