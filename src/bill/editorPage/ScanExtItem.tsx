/*
 * Draws a bar of options of which one is marked as chosen. The mark follows `scanType` in the
 * store; a press only reports its key to the caller, who has to change the store for the mark to
 * move.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { keepFocus } from '../../components/form/keepFocus';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { AppColors } from '../../components/theme/ThemeKit';

interface Props {
  /** The key "separator" stands for a line. */
  options?: readonly { key: string; title?: string }[];
  /** Keeps the chosen key. */
  store: { scanType: string };
  /**
   * Gets the key of an option. Separators can't be pressed, so theirs is never reported.
   */
  onValueChanged: (key: string) => void;
}

/**
 * These colours are read once when the module loads and don't come from `useTheme`, so the bar,
 * with its fixed black ground, looks the same in each theme.
 */
const { font5: highlight, white } = AppColors;

/** Says in the scanner what happens with the goods that it reads. */
export const ScanExtItem = observer(function ScanExtItem(props: Props) {
  // Without options the bar still stands, 44 high and empty.
  const { options = [], store, onValueChanged } = props;
  return (
    <View style={styles.bar} {...keepFocus}>
      {options.map(({ key, title }, index) => {
        // biome-ignore lint/suspicious/noArrayIndexKey: separators have nothing else
        if (key === 'separator') return <View key={index} style={styles.separator} />;
        // One comparison drives both the state told to screen readers and the coloured, underlined
        // title, so the two can't differ.
        const isChosen = key === store.scanType;
        return (
          <TouchableOpacity
            key={key}
            style={styles.option}
            accessibilityRole="radio"
            aria-checked={isChosen}
            onPress={() => onValueChanged(key)}
          >
            <Text style={[styles.title, isChosen && styles.chosen]}>{title}</Text>
          </TouchableOpacity>
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#000',
  },
  separator: { width: 1, height: 15, backgroundColor: white },
  option: { height: 44, paddingHorizontal: 24, justifyContent: 'center' },
  title: { fontSize: ScreenScale.font(FontType.title), color: white },
  chosen: { color: highlight, textDecorationLine: 'underline' },
});
