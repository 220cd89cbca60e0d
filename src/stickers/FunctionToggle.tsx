import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { IconFont } from '../components/icons/IconFont';
import { useTheme } from '../components/theme/ThemeKit';
import { t } from '../core/texts/i18n';

interface Props {
  /** What the function is called. */
  name: string;
  isAdded: boolean;
  onPress: () => void;
}

/** Adds a function to a sticker, or takes it away. */
export function FunctionToggle({ name, isAdded, onPress }: Props) {
  const { colors } = useTheme();
  return (
    <DebouncedTouchable
      hitSlop={10}
      accessibilityRole="button"
      accessibilityLabel={t(isAdded ? 'stickerRemove' : 'stickerAdd', { name })}
      onPress={onPress}
    >
      <IconFont
        name={isAdded ? 'jian' : 'jia'}
        size={14}
        viewSize={20}
        circle
        color="#FFF"
        backgroundColor={isAdded ? colors.qk_redColor : colors.qk_greenColor}
      />
    </DebouncedTouchable>
  );
}
