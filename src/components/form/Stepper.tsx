import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { t } from '../../core/texts/i18n';
import { IconFont } from '../icons/IconFont';
import { useTheme } from '../theme/ThemeKit';
import { endEditing } from './endEditing';
import { ImageButton } from './ImageButton';

type Step = -1 | 1;

interface Props {
  num?: number;
  maxNum?: number;
  /** Names what is counted to those who don't see the row. */
  title?: string;
  onValueChange: (step: Step) => void;
  onLongValueChange?: (step: Step) => void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

const hitSlop = { top: 5, bottom: 5, left: 10, right: 10 };

/**
 * Two buttons that ask for one more or one less. The caller counts. The keyboard passes them by: it
 * types into the field beside them.
 */
export function Stepper(props: Props) {
  const { num, maxNum = Number.MAX_SAFE_INTEGER, title = '', disabled = false } = props;
  const { qk_primaryColor } = useTheme().colors;
  const isFull = num !== undefined && num >= maxNum;

  const step = (report: ((step: Step) => void) | undefined, by: Step) => () => {
    if (disabled) return;
    // What is being typed counts before the step.
    endEditing();
    report?.(by);
  };

  return (
    <View style={[styles.row, props.style]}>
      <ImageButton
        iconView={<IconFont name="jian" size={30} color={qk_primaryColor} />}
        accessibilityLabel={`${title} ${t('oneLess')}`.trim()}
        hitSlop={hitSlop}
        focusable={false}
        onPress={step(props.onValueChange, -1)}
        onLongPress={step(props.onLongValueChange, -1)}
      />
      <ImageButton
        iconView={<IconFont name="jia" size={30} color={qk_primaryColor} />}
        accessibilityLabel={`${title} ${t('oneMore')}`.trim()}
        hitSlop={hitSlop}
        focusable={false}
        style={{ opacity: isFull ? 0.2 : 1 }}
        disabled={isFull}
        onPress={step(props.onValueChange, 1)}
        onLongPress={step(props.onLongValueChange, 1)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    width: 81,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
});
