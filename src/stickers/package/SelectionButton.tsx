/*
 * A field that looks like an input but opens a choice when pressed: it shows the chosen value or a
 * hint, and beside a value a control to clear it. It keeps no choice itself; `value` comes from
 * the caller, who changes it in `onSelect` and `onClear`.
 */
import { type StyleProp, Text, type ViewStyle } from 'react-native';
import { CloseIcon } from '../../components/form/CloseIcon';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { t } from '../../core/texts/i18n';
import { useTouchStickerTheme } from './stickerTheme';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

interface Props {
  style?: StyleProp<ViewStyle>;
  /**
   * Null and undefined both mean that nothing was chosen, and show the hint.
   */
  value?: string | null;
  onSelect?: () => void;
  /**
   * Can be called only while there is a value.
   */
  onClear?: () => void;
}

/** Shows what was chosen, and leads to the choice. */
export function SelectionButton({ value, onSelect, onClear, style }: Props) {
  const { bind } = useTouchStickerThemedStyle();
  // The icon takes its colour as a prop, so the theme is needed besides the styles.
  const { theme } = useTouchStickerTheme();
  const { selectionHint } = useTouchStickerConstant().common;
  return (
    <Touchable
      style={[bind.selectionButtonContainer, style]}
      accessibilityRole="button"
      onPress={onSelect}
    >
      <Text style={[bind.selectionText, !value && bind.placeholder]} numberOfLines={1}>
        {value ?? selectionHint}
      </Text>
      {value ? (
        // No button role: browsers forbid one in another.
        <Touchable hitSlop={8} accessibilityLabel={t('clear')} onPress={onClear}>
          <CloseIcon size={18} />
        </Touchable>
      ) : null}
      <IconFont name="ic_arrow_10" size={10} color={theme.quaternaryInfoColor} />
    </Touchable>
  );
}
